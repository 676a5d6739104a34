/** What an ad can show, drawn as plain vector art on a square of 200 by 200. */
export const pictures = {
  noodles: `
    <circle cx="103" cy="112" r="92" fill="#000" opacity=".16"/>
    <circle cx="100" cy="102" r="92" fill="#fff4e3"/><circle cx="100" cy="102" r="92" fill="none" stroke="#f0d3ad" stroke-width="3"/>
    <circle cx="100" cy="102" r="76" fill="#8f4317"/><circle cx="100" cy="102" r="76" fill="none" stroke="#6d2f0d" stroke-width="4"/>
    <g fill="none" stroke-linecap="round" stroke="#f9d79c" stroke-width="8">
      <path d="M40 92q18-20 36 0t36 0 36 0"/><path d="M36 108q18-20 36 0t36 0 36 0 22-6"/>
      <path d="M42 125q18-20 36 0t36 0 36 0"/><path d="M54 142q16-18 32 0t32 0 26-4"/></g>
    <g fill="none" stroke-linecap="round" stroke="#ffe9c2" stroke-width="3" opacity=".8">
      <path d="M44 89q16-17 32 0"/><path d="M78 105q16-17 32 0"/><path d="M60 139q14-15 26 0"/></g>
    <g transform="rotate(-18 70 66)"><ellipse cx="70" cy="66" rx="25" ry="13" fill="#a4512c"/><ellipse cx="70" cy="63" rx="25" ry="13" fill="#c06a3f"/><path d="M52 62q18-9 36 0" stroke="#e9a27c" stroke-width="3" fill="none" stroke-linecap="round"/></g>
    <g transform="rotate(6 108 58)"><ellipse cx="108" cy="60" rx="25" ry="13" fill="#a4512c"/><ellipse cx="108" cy="57" rx="25" ry="13" fill="#c06a3f"/><path d="M90 56q18-9 36 0" stroke="#e9a27c" stroke-width="3" fill="none" stroke-linecap="round"/></g>
    <ellipse cx="142" cy="84" rx="20" ry="24" fill="#fffdf7" transform="rotate(24 142 84)"/><circle cx="141" cy="85" r="11.500" fill="#ffa92e"/><circle cx="138" cy="81" r="3.500" fill="#ffd071"/>
    <g fill="none" stroke="#5fae4b" stroke-width="4"><circle cx="64" cy="96" r="5"/><circle cx="104" cy="86" r="5"/><circle cx="92" cy="150" r="5"/><circle cx="134" cy="126" r="5"/><circle cx="118" cy="104" r="4"/></g>
    <g stroke-linecap="round" stroke-width="6"><path d="M112 156L206 76" stroke="#5b2a12"/><path d="M124 164L212 96" stroke="#743a1c"/></g>`,
  icedTea: `
    <ellipse cx="98" cy="192" rx="52" ry="7" fill="#000" opacity=".14"/>
    <path d="M118 62L142 4" stroke="#e8554d" stroke-width="8" stroke-linecap="round"/><path d="M121 55l5-12M128 38l5-12" stroke="#fff" stroke-width="8" opacity=".55"/>
    <path d="M54 34h90l-12 146a12 12 0 0 1-12 11H78a12 12 0 0 1-12-11z" fill="#fff" opacity=".5"/>
    <path d="M57 66h84l-9 112a9 9 0 0 1-9 8H75a9 9 0 0 1-9-8z" fill="#f39b2d"/><path d="M57 66h84l-3 38H60z" fill="#ffc14a"/>
    <path d="M57 66h84" stroke="#ffe19a" stroke-width="5"/>
    <g fill="#fff" opacity=".62"><rect x="66" y="74" width="28" height="28" rx="6" transform="rotate(-12 80 88)"/><rect x="100" y="82" width="27" height="27" rx="6" transform="rotate(14 113 95)"/><rect x="78" y="112" width="26" height="26" rx="6" transform="rotate(22 91 125)"/></g>
    <g transform="translate(142 52)"><circle r="30" fill="#ffd640"/><circle r="25" fill="#fff6c9"/><circle r="21" fill="#ffe16a"/><g stroke="#fff6c9" stroke-width="3.500"><path d="M0-21V21M-18-10.500L18 10.500M-18 10.500L18-10.500"/></g></g>
    <path d="M64 52l9 122" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".7"/>`,
  cupcake: `
    <ellipse cx="100" cy="190" rx="56" ry="7" fill="#000" opacity=".16"/>
    <path d="M48 112h104l-14 66a12 12 0 0 1-12 10H74a12 12 0 0 1-12-10z" fill="#f0608f"/>
    <path d="M66 114l8 73M83 114l4 74M100 114v74M117 114l-4 74M134 114l-8 73" stroke="#d8447a" stroke-width="5"/>
    <path d="M38 112c-6-18 8-30 20-30 0-18 14-26 25-25 4-14 30-14 34 0 12-1 25 8 25 25 12 0 26 12 20 30z" fill="#fff4f8"/>
    <path d="M46 106c22 8 42-8 64-4 18 3 28 6 44 2M60 80c20 8 42-6 78 2M84 58c12 5 20 2 32 1" stroke="#ffc4d9" stroke-width="6" fill="none" stroke-linecap="round"/>
    <circle cx="100" cy="36" r="15" fill="#e62f4d"/><circle cx="95" cy="31" r="4.500" fill="#ff96a6"/><path d="M101 22q3-14 17-17" stroke="#3d7f46" stroke-width="4" fill="none" stroke-linecap="round"/>
    <g stroke-width="5" stroke-linecap="round"><path d="M66 94l6-5" stroke="#ffb72d"/><path d="M104 88l7 3" stroke="#45b6c4"/><path d="M132 96l3-7" stroke="#8b6be0"/><path d="M88 70l7-2" stroke="#45b6c4"/><path d="M118 68l4 5" stroke="#ffb72d"/></g>`,
  breakfast: `
    <ellipse cx="100" cy="184" rx="88" ry="7" fill="#000" opacity=".12"/>
    <rect x="8" y="28" width="184" height="152" rx="20" fill="#2f6f4f"/><rect x="16" y="36" width="168" height="136" rx="14" fill="#3a8660"/>
    <circle cx="76" cy="108" r="54" fill="#fffaf0"/><circle cx="76" cy="108" r="44" fill="none" stroke="#eadfca" stroke-width="3"/>
    <path d="M48 100c-4-18 16-26 28-18 14-8 32 4 26 20 8 14-8 28-22 22-14 8-34-4-32-24z" fill="#fff" stroke="#efe6d6" stroke-width="2"/><circle cx="75" cy="101" r="13" fill="#ffab2e"/><circle cx="71" cy="97" r="4" fill="#ffd47c"/>
    <g stroke="#b5502f" stroke-width="11" stroke-linecap="round"><path d="M52 136q20 10 44 2"/></g><path d="M54 133q20 9 40 2" stroke="#dd8560" stroke-width="3" stroke-linecap="round" fill="none"/>
    <circle cx="154" cy="72" r="26" fill="#fff"/><circle cx="154" cy="72" r="20" fill="#b9743d"/><path d="M142 70q6-8 12 0t12 0" stroke="#e6b384" stroke-width="4" fill="none" stroke-linecap="round"/><path d="M178 62q12 4 4 18" stroke="#fff" stroke-width="6" fill="none"/>
    <g transform="rotate(8 156 134)"><path d="M134 116q22-12 44 0v34a4 4 0 0 1-4 4h-36a4 4 0 0 1-4-4z" fill="#d99445"/><path d="M140 120q16-8 32 0v26h-32z" fill="#f9dfae"/><rect x="149" y="126" width="15" height="12" rx="3" fill="#ffe77a"/></g>`,
  coffee: `
    <ellipse cx="94" cy="186" rx="80" ry="8" fill="#000" opacity=".13"/><ellipse cx="94" cy="174" rx="78" ry="13" fill="#fff"/><ellipse cx="94" cy="171" rx="54" ry="7" fill="#e9e2d8"/>
    <path d="M146 92q38-4 32 26-6 26-44 24" fill="none" stroke="#fff" stroke-width="12"/>
    <path d="M34 78h120q4 92-42 94H76q-46-2-42-94z" fill="#fff"/><path d="M40 96q2 60 34 70" stroke="#ebe4da" stroke-width="7" fill="none" stroke-linecap="round"/>
    <ellipse cx="94" cy="79" rx="60" ry="16" fill="#f4eee5"/><ellipse cx="94" cy="80" rx="52" ry="12" fill="#8a4f26"/><path d="M94 88c-20-3-24-11-13-13 6-1 11 1 13 4 2-3 7-5 13-4 11 2 7 10-13 13z" fill="#f3d6ae"/>
    <g fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".75"><path d="M70 52q-12-14 0-26t0-24"/><path d="M96 52q-12-14 0-26t0-24"/><path d="M122 52q-12-14 0-26t0-24"/></g>`,
  dumplings: `
    <circle cx="103" cy="110" r="92" fill="#000" opacity=".16"/>
    <circle cx="100" cy="100" r="92" fill="#c98a45"/><circle cx="100" cy="100" r="92" fill="none" stroke="#a76c2d" stroke-width="4"/><circle cx="100" cy="100" r="76" fill="#f1d9a8"/>
    <g stroke="#dfbf83" stroke-width="3"><path d="M40 54h120M30 76h140M24 100h152M30 124h140M42 148h116"/></g>
    ${[
      [66, 66],
      [134, 66],
      [100, 106],
      [56, 130],
      [144, 130],
    ]
      .map(
        ([
          x,
          y,
        ]) => `<g transform="translate(${x} ${y})"><circle cy="3" r="29" fill="#d9c6a4" opacity=".6"/><circle r="28" fill="#fffaf1"/>
      <g stroke="#e3d3ba" stroke-width="3" fill="none" stroke-linecap="round"><path d="M0-6V-25M5-4L20-18M7 2L26 2M4 6L17 20M-4 6L-17 20M-7 2L-26 2M-5-4L-20-18"/></g><circle r="6" fill="#efdcc0"/></g>`,
      )
      .join('')}
    <circle cx="100" cy="62" r="3.500" fill="#6cb04f"/><circle cx="92" cy="146" r="3.500" fill="#e5663c"/><circle cx="110" cy="150" r="3.500" fill="#6cb04f"/>`,
  rice: `
    <ellipse cx="100" cy="190" rx="70" ry="8" fill="#000" opacity=".14"/>
    <path d="M40 92c2-44 32-66 60-66s58 22 60 66z" fill="#fffdf6"/>
    <g stroke="#e9e2d2" stroke-width="5" stroke-linecap="round"><path d="M60 72l7-4M72 52l7 3M128 50l7 4M140 74l-6-5M98 36l8 1"/></g>
    <path d="M58 88c-2-26 20-36 38-30 16-12 46 2 46 30z" fill="#b7482a"/><path d="M66 82c2-14 14-20 26-16M104 66c12-6 26 2 30 14" stroke="#e58b5f" stroke-width="6" fill="none" stroke-linecap="round"/>
    <g fill="#57a64a"><ellipse cx="146" cy="72" rx="17" ry="8" transform="rotate(38 146 72)"/><ellipse cx="158" cy="86" rx="14" ry="7" transform="rotate(16 158 86)"/></g>
    <path d="M16 90h168q0 66-50 88v8H66v-8Q16 156 16 90z" fill="#27528f"/><path d="M16 90h168q0 8-1 16H17q-1-8-1-16z" fill="#f6f8fc"/>
    <g fill="none" stroke="#8db4ea" stroke-width="5"><path d="M34 128q11-14 22 0t22 0 22 0 22 0 22 0 22 0"/></g>`,
  dessert: `
    <ellipse cx="100" cy="192" rx="46" ry="6" fill="#000" opacity=".15"/>
    <path d="M92 140h16v38h22a6 6 0 0 1 6 10H64a6 6 0 0 1 6-10h22z" fill="#fff" opacity=".85"/>
    <circle cx="72" cy="66" r="31" fill="#ffe0a3"/><circle cx="128" cy="66" r="31" fill="#ffb6c8"/><circle cx="100" cy="42" r="32" fill="#fffaf0"/>
    <path d="M72 26q28-18 56 0 4 14-6 16-6-8-12 4-8 8-12-4-8-8-14 2-14 0-12-18z" fill="#9b3a4d"/>
    <circle cx="108" cy="10" r="10" fill="#e62f4d"/>
    <path d="M26 78h148q-4 66-74 68Q30 144 26 78z" fill="#fff" opacity=".9"/><path d="M38 90h124q-8 46-62 47-54-1-62-47z" fill="#b8435c"/>
    <g fill="#7f2439"><circle cx="66" cy="104" r="6"/><circle cx="86" cy="118" r="6"/><circle cx="112" cy="104" r="6"/><circle cx="132" cy="112" r="6"/><circle cx="102" cy="126" r="5"/></g>
    <path d="M142 74l34-58" stroke="#e8c07a" stroke-width="9" stroke-linecap="round"/>`,
  wonton: `
    <circle cx="103" cy="112" r="92" fill="#000" opacity=".16"/>
    <circle cx="100" cy="102" r="92" fill="#fff"/><circle cx="100" cy="102" r="84" fill="none" stroke="#3f78c4" stroke-width="4" stroke-dasharray="14 9"/>
    <circle cx="100" cy="102" r="74" fill="#e9a94b"/><circle cx="100" cy="102" r="74" fill="none" stroke="#c98427" stroke-width="4"/>
    <g fill="none" stroke="#f9dc8f" stroke-width="6" stroke-linecap="round"><path d="M38 118q14-14 28 0t28 0 28 0 28 0"/><path d="M48 138q13-13 26 0t26 0 26 0 22-4"/><path d="M62 156q12-11 24 0t24 0 22-4"/></g>
    <g stroke-linecap="round"><path d="M36 84q20-30 46-40" stroke="#3f8f3d" stroke-width="12" fill="none"/><path d="M42 92q24-30 50-38" stroke="#6fbf58" stroke-width="7" fill="none"/></g>
    ${[
      [76, 92, -14],
      [122, 72, 16],
      [136, 116, 40],
      [96, 130, -4],
    ]
      .map(
        ([
          x,
          y,
          turn,
        ]) => `<g transform="translate(${x} ${y}) rotate(${turn})"><ellipse cy="5" rx="27" ry="19" fill="#a86c1f" opacity=".4"/>
      <path d="M-26 2q2-18 14-16 3-12 13-9 9-7 14 6 13-1 11 15-4 17-26 17T-26 2z" fill="#fff3da"/><ellipse cx="1" cy="3" rx="13" ry="9" fill="#f3b59a"/>
      <path d="M-18-6q6-8 14-3M4-13q8-2 11 6" stroke="#e5cfa4" stroke-width="3" fill="none" stroke-linecap="round"/></g>`,
      )
      .join('')}
    <g fill="none" stroke="#5fae4b" stroke-width="4"><circle cx="104" cy="98" r="4"/><circle cx="62" cy="122" r="4"/><circle cx="118" cy="150" r="4"/></g>`,
  pineappleBun: `
    <ellipse cx="100" cy="186" rx="92" ry="8" fill="#000" opacity=".13"/><ellipse cx="100" cy="172" rx="94" ry="15" fill="#fff"/><ellipse cx="100" cy="168" rx="70" ry="8" fill="#e7e2d8"/>
    <path d="M26 132q-4 36 30 38h88q34-2 30-38z" fill="#d98932"/><path d="M40 152q60 14 120 0" stroke="#b96a1c" stroke-width="5" fill="none" stroke-linecap="round" opacity=".5"/>
    <path d="M20 118h160l-4 16H24z" fill="#fff0a8"/><path d="M18 116h150l14 8-8 12H30z" fill="#ffdf6b"/><path d="M132 136v12q0 6 6 6t6-6v-12z" fill="#ffdf6b"/>
    <path d="M18 118q0-84 82-84t82 84z" fill="#f4b443"/><path d="M18 118q0-84 82-84t82 84q-20 8-40 0-21 8-42 0-21 8-42 0-20 8-40 0z" fill="#f7be4c"/>
    <g stroke="#d58a23" stroke-width="5" stroke-linecap="round" fill="none"><path d="M40 72q40 10 82 44M66 46q50 14 100 66M110 36q34 12 58 46M160 72q-40 10-82 44M134 46q-50 14-100 66M90 36Q56 48 32 82"/></g>
    <path d="M54 58q18-14 40-15" stroke="#ffe7a6" stroke-width="8" stroke-linecap="round" fill="none"/>`,
  milkTea: `
    <ellipse cx="100" cy="192" rx="48" ry="7" fill="#000" opacity=".15"/>
    <path d="M112 66L130-6" stroke="#2f6f4f" stroke-width="11" stroke-linecap="round"/>
    <path d="M46 62h108l-13 118a12 12 0 0 1-12 10H71a12 12 0 0 1-12-10z" fill="#fff" opacity=".6"/>
    <path d="M50 84h100l-10 94a9 9 0 0 1-9 7H69a9 9 0 0 1-9-7z" fill="#c98d5b"/><path d="M50 84h100l-2 20q-26 12-50 0t-46 2z" fill="#f3dcc0"/>
    <path d="M53 112q20 12 44 0t50 0" stroke="#e2b98f" stroke-width="7" fill="none" stroke-linecap="round"/>
    <g fill="#3c1f14"><circle cx="74" cy="172" r="8.500"/><circle cx="92" cy="174" r="8.500"/><circle cx="110" cy="173" r="8.500"/><circle cx="127" cy="171" r="8"/><circle cx="82" cy="156" r="8.500"/><circle cx="101" cy="157" r="8.500"/><circle cx="120" cy="155" r="8.500"/><circle cx="73" cy="142" r="7"/><circle cx="110" cy="140" r="7.500"/></g>
    <g fill="#7d5140"><circle cx="72" cy="169" r="2.500"/><circle cx="90" cy="171" r="2.500"/><circle cx="99" cy="154" r="2.500"/><circle cx="118" cy="152" r="2.500"/><circle cx="108" cy="137" r="2.500"/></g>
    <path d="M52 60q2-36 48-36t48 36z" fill="#fff" opacity=".55"/><rect x="40" y="56" width="120" height="12" rx="6" fill="#fff"/><path d="M62 92l8 76" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".65"/>`,
  fishBalls: `
    <ellipse cx="100" cy="190" rx="52" ry="7" fill="#000" opacity=".15"/>
    <g stroke="#d8b27a" stroke-width="6" stroke-linecap="round"><path d="M62 112L28 2M100 112V-8M138 112L172 2"/></g>
    ${[
      [36, 28],
      [46, 60],
      [56, 92],
      [100, 20],
      [100, 54],
      [100, 88],
      [164, 28],
      [154, 60],
      [144, 92],
    ]
      .map(
        ([x, y]) =>
          `<g transform="translate(${x} ${y})"><circle r="19" fill="#e59a1f"/><circle r="19" cx="-1.500" cy="-2" fill="#f8bc3c"/><path d="M-11-7q4-7 11-7" stroke="#ffe9a8" stroke-width="4" stroke-linecap="round" fill="none"/></g>`,
      )
      .join('')}
    <path d="M36 96h128l-16 84a10 10 0 0 1-10 8H62a10 10 0 0 1-10-8z" fill="#fff"/>
    <path d="M36 96h22l10 92h-6a10 10 0 0 1-10-8zM82 96h14l2 92H88zM118 96h14l-8 92h-10zM154 96h10l-16 84a10 10 0 0 1-6 7z" fill="#e2453a"/>
    <path d="M32 92h136v12H32z" fill="#c9352c"/><path d="M70 104q8 22 14 0M112 104q7 16 12 0" fill="#e8a526"/>`,
  clayPot: `
    <ellipse cx="102" cy="112" rx="94" ry="90" fill="#000" opacity=".16"/>
    <rect x="-2" y="86" width="40" height="30" rx="12" fill="#5b3a2b"/><rect x="162" y="86" width="40" height="30" rx="12" fill="#5b3a2b"/>
    <circle cx="100" cy="102" r="86" fill="#7a4c36"/><circle cx="100" cy="102" r="86" fill="none" stroke="#4f3022" stroke-width="5"/><circle cx="100" cy="102" r="72" fill="#fffaf0"/>
    <g stroke="#e5dcc8" stroke-width="5" stroke-linecap="round"><path d="M48 76l6-5M66 140l7 3M128 148l6-5M150 92l2 7M94 44l7 2M44 112l3 7M112 160l7-2M78 160l6 3"/></g>
    <g stroke="#3f8f3d" stroke-width="11" stroke-linecap="round" fill="none"><path d="M52 134q22 24 54 24"/><path d="M46 116q14 24 40 28" stroke="#6fbf58"/></g>
    ${[
      [66, 62],
      [88, 56],
      [110, 58],
      [56, 84],
      [78, 80],
    ]
      .map(
        ([x, y]) =>
          `<g transform="translate(${x} ${y}) rotate(-28)"><ellipse rx="15" ry="10" cy="3" fill="#7f1f1b"/><ellipse rx="15" ry="10" fill="#c4372f"/><g fill="#ffd9cf"><circle cx="-5" cy="-2" r="2.500"/><circle cx="4" cy="2" r="2.500"/><circle cx="6" cy="-4" r="2"/></g></g>`,
      )
      .join('')}
    <g transform="rotate(16 128 112)"><path d="M96 112c-6-22 20-34 36-24 18-4 34 14 24 30 2 20-24 26-34 16-16 4-30-8-26-22z" fill="#fff" stroke="#efe3cc" stroke-width="3"/><circle cx="127" cy="112" r="14" fill="#ffa92e"/><circle cx="122" cy="107" r="4" fill="#ffd47c"/></g>
    <path d="M72 104q10 10 24 6" stroke="#6d2f0d" stroke-width="5" stroke-linecap="round" fill="none" opacity=".6"/>`,
  offer: `
    <ellipse cx="100" cy="190" rx="70" ry="7" fill="#000" opacity=".12"/>
    <g transform="rotate(-14 100 100)"><path d="M22 84L92 18q6-6 14-6h58q12 0 12 12v58q0 8-6 14l-70 70q-9 8-18 0L22 102q-8-9 0-18z" fill="#ffcf3f"/><path d="M36 92l60-56q5-4 11-4h44q8 0 8 8v44q0 6-4 11l-58 58q-6 5-12 0L36 104q-5-6 0-12z" fill="none" stroke="#fff3c4" stroke-width="4" stroke-dasharray="9 8"/>
    <circle cx="146" cy="43" r="11" fill="#7c2d12"/><path d="M146 43q30-34 44-10" stroke="#7c2d12" stroke-width="5" fill="none"/>
    <g fill="#d92d20"><circle cx="80" cy="78" r="14"/><circle cx="112" cy="114" r="14"/></g><circle cx="80" cy="78" r="6" fill="#ffcf3f"/><circle cx="112" cy="114" r="6" fill="#ffcf3f"/><path d="M118 70L76 124" stroke="#d92d20" stroke-width="10" stroke-linecap="round"/></g>`,
  gift: `
    <ellipse cx="100" cy="190" rx="76" ry="7" fill="#000" opacity=".14"/>
    <rect x="32" y="88" width="136" height="98" rx="10" fill="#d8352f"/><rect x="22" y="62" width="156" height="36" rx="9" fill="#ef4b3f"/>
    <rect x="86" y="62" width="28" height="124" fill="#ffd166"/><path d="M32 98h136v8H32z" fill="#000" opacity=".12"/>
    <path d="M98 60C50 62 40 22 62 16c20-5 32 20 38 44zM102 60c48 2 58-38 36-44-20-5-32 20-38 44z" fill="#ffd166"/><path d="M92 54C68 52 58 32 67 29c10-2 20 12 25 25zM108 54c24-2 34-22 25-25-10-2-20 12-25 25z" fill="#e2a72f"/>
    <g fill="#fff"><path d="M20 34l3 8 8 3-8 3-3 8-3-8-8-3 8-3zM178 18l3 7 7 3-7 3-3 7-3-7-7-3 7-3z"/></g>`,
  shop: `
    <ellipse cx="100" cy="188" rx="90" ry="7" fill="#000" opacity=".12"/>
    <rect x="24" y="66" width="152" height="120" rx="6" fill="#fff6e6"/><rect x="38" y="98" width="66" height="58" rx="5" fill="#a9dcef"/><path d="M44 150l40-46h14l-42 48z" fill="#fff" opacity=".6"/>
    <rect x="118" y="98" width="42" height="88" rx="5" fill="#7a4a2b"/><rect x="125" y="106" width="28" height="38" rx="3" fill="#ffe3a6"/><circle cx="151" cy="152" r="3.500" fill="#ffd166"/>
    <rect x="38" y="162" width="66" height="12" rx="4" fill="#e2c79d"/>
    <path d="M26 22h148l14 46H12z" fill="#e8483b"/><path d="M52 22h26l-4 46H38zM104 22h26l10 46h-36z" fill="#fff"/>
    <g><path d="M12 68h26a13 13 0 0 1-26 0zM74 68h30a15 13 0 0 1-30 0zM140 68h48a14 13 0 0 1-24 0z" fill="#e8483b"/><path d="M38 68h36a18 13 0 0 1-36 0zM104 68h36a18 13 0 0 1-36 0z" fill="#fff"/></g>`,
  clock: `
    <ellipse cx="100" cy="190" rx="66" ry="7" fill="#000" opacity=".12"/>
    <circle cx="100" cy="98" r="86" fill="#fff"/><circle cx="100" cy="98" r="86" fill="none" stroke="#2b49e6" stroke-width="12"/>
    <g stroke="#9fb0f5" stroke-width="7" stroke-linecap="round"><path d="M100 30v8M100 158v8M32 98h8M160 98h8"/></g>
    <path d="M100 98V52M100 98l32 20" stroke="#11205f" stroke-width="11" stroke-linecap="round"/><circle cx="100" cy="98" r="9" fill="#e8483b"/>`,
} as const satisfies Record<string, string>

/**
 * The exact names of the drawings, so a poster's picture is a checked key and a new drawing can be
 * used at once. Each value is a bare SVG fragment: whoever shows it must supply the surrounding
 * svg and a view box for the 200 square. Some drawings go past that square, for example the
 * chopsticks of noodles to x 212 and the sticks of fishBalls to y -8, so leave a margin or a
 * visible overflow, or their tips are cut off.
 */
export type PictureName = keyof typeof pictures
