import sharp from 'sharp'

/** A mascot: who it is, what it wears and what it holds. */
export interface Figure {
  kind: 'person' | 'cat' | 'panda' | 'bear'
  ground: string
  clothes: string
  apron: string
  hair: string
  hat: 'chef' | 'cap' | 'none'
  holds: 'bowl' | 'cup' | 'sign'
}

const face = `
  <circle cx="122" cy="150" r="7" fill="#2a1c18"/><circle cx="178" cy="150" r="7" fill="#2a1c18"/>
  <circle cx="124.500" cy="147" r="2.400" fill="#fff"/><circle cx="180.500" cy="147" r="2.400" fill="#fff"/>
  <ellipse cx="106" cy="168" rx="11" ry="7" fill="#ff8f7d" opacity=".55"/><ellipse cx="194" cy="168" rx="11" ry="7" fill="#ff8f7d" opacity=".55"/>`

const heads = {
  person: ({ hair, hat }: Figure) => `
    ${hat === 'none' ? `<circle cx="96" cy="84" r="22" fill="${hair}"/><circle cx="204" cy="84" r="22" fill="${hair}"/>` : ''}
    <path d="M76 158c-10-74 30-98 74-98s84 24 74 98c-2 22-14 34-22 36H98c-8-2-20-14-22-36z" fill="${hair}"/>
    <circle cx="84" cy="158" r="13" fill="#f5c7a0"/><circle cx="216" cy="158" r="13" fill="#f5c7a0"/>
    <path d="M88 146c0-40 26-58 62-58s62 18 62 58c0 38-26 62-62 62s-62-24-62-62z" fill="#ffd9b8"/>
    <path d="M86 140c4-34 30-54 64-54s60 20 64 54c-22-4-36-14-44-28-14 18-48 28-84 28z" fill="${hair}"/>
    ${face}<path d="M136 174q14 15 28 0" stroke="#a8402f" stroke-width="5" fill="none" stroke-linecap="round"/>`,
  cat: () => `
    <path d="M84 110l4-52 40 26zM216 110l-4-52-40 26z" fill="#fff"/><path d="M94 98l2-24 18 12zM206 98l-2-24-18 12z" fill="#ff9c8a"/>
    <ellipse cx="150" cy="146" rx="78" ry="66" fill="#fff"/><path d="M176 82q40 10 48 46-28 4-48-46z" fill="#f0a04b"/>
    ${face}<path d="M150 164l-6-6h12z" fill="#e5604d"/><path d="M150 164q-2 12-14 10M150 164q2 12 14 10" stroke="#2a1c18" stroke-width="4" fill="none" stroke-linecap="round"/>
    <path d="M70 152l-24-5M70 164l-24 5M230 152l24-5M230 164l24 5" stroke="#cfc4b8" stroke-width="4" stroke-linecap="round"/>`,
  panda: () => `
    <circle cx="88" cy="90" r="26" fill="#26262e"/><circle cx="212" cy="90" r="26" fill="#26262e"/><ellipse cx="150" cy="146" rx="80" ry="68" fill="#fff"/>
    <ellipse cx="118" cy="150" rx="20" ry="24" fill="#26262e" transform="rotate(24 118 150)"/><ellipse cx="182" cy="150" rx="20" ry="24" fill="#26262e" transform="rotate(-24 182 150)"/>
    <circle cx="121" cy="148" r="7" fill="#fff"/><circle cx="179" cy="148" r="7" fill="#fff"/><circle cx="122" cy="149" r="4"/><circle cx="178" cy="149" r="4"/>
    <ellipse cx="150" cy="172" rx="10" ry="7" fill="#26262e"/><path d="M138 186q12 9 24 0" stroke="#26262e" stroke-width="4" fill="none" stroke-linecap="round"/>
    <ellipse cx="92" cy="178" rx="11" ry="7" fill="#ffa9a0" opacity=".7"/><ellipse cx="208" cy="178" rx="11" ry="7" fill="#ffa9a0" opacity=".7"/>`,
  bear: () => `
    <circle cx="90" cy="92" r="25" fill="#b9733c"/><circle cx="210" cy="92" r="25" fill="#b9733c"/><circle cx="90" cy="92" r="13" fill="#f0c493"/><circle cx="210" cy="92" r="13" fill="#f0c493"/>
    <ellipse cx="150" cy="146" rx="78" ry="67" fill="#c98247"/><ellipse cx="150" cy="176" rx="34" ry="25" fill="#f6dbb6"/>
    ${face}<ellipse cx="150" cy="165" rx="10" ry="7" fill="#3a2116"/><path d="M150 172v7q-6 8-14 4M150 179q6 8 14 4" stroke="#3a2116" stroke-width="4" fill="none" stroke-linecap="round"/>`,
}

const hats = {
  chef: `<g transform="translate(3)"><path d="M98 92c-30-8-28-50 4-50 6-26 46-32 58-12 24-12 54 6 46 32 18 12 8 34-12 34l-2 12H100z" fill="#fff"/><path d="M99 88h96v16q-48-10-96 0z" fill="#e6ebf3"/></g>`,
  cap: `<path d="M92 96c0-40 26-56 58-56s58 16 58 56z" fill="#e8483b"/><path d="M90 92q62-16 128 4 14 6 4 12-60-16-134 0-8-10 2-16z" fill="#c23427"/><circle cx="150" cy="40" r="6" fill="#c23427"/>`,
  none: '',
}

const things = {
  bowl: `<path d="M102 288h96q-2 46-36 52h-24q-34-6-36-52z" fill="#27528f"/><path d="M105 302h90l-3 9h-84z" fill="#f6f8fc"/><ellipse cx="150" cy="288" rx="48" ry="11" fill="#8f4317"/>
    <path d="M112 286q9-9 18 0t18 0 18 0 18 0" stroke="#f9d79c" stroke-width="6" fill="none" stroke-linecap="round"/><path d="M134 268q-8-10 0-18t0-16M162 268q-8-10 0-18" stroke="#fff" stroke-width="5" fill="none" stroke-linecap="round" opacity=".8"/>`,
  cup: `<path d="M166 272l14-46" stroke="#e8554d" stroke-width="6" stroke-linecap="round"/><path d="M122 266h56l-7 72a7 7 0 0 1-7 6h-28a7 7 0 0 1-7-6z" fill="#fff" opacity=".95"/><path d="M126 284h48l-5 50a5 5 0 0 1-5 4h-28a5 5 0 0 1-5-4z" fill="#ffb938"/><rect x="134" y="292" width="14" height="14" rx="3" fill="#fff" opacity=".6"/><rect x="150" y="304" width="14" height="14" rx="3" fill="#fff" opacity=".6"/>`,
  sign: `<rect x="96" y="268" width="108" height="70" rx="10" fill="#fffaf0"/><rect x="96" y="268" width="108" height="70" rx="10" fill="none" stroke="#2f6f4f" stroke-width="6"/><path d="M150 322c-26-16-30-38-14-40 8-1 12 4 14 9 2-5 6-10 14-9 16 2 12 24-14 40z" fill="#e8483b"/>`,
}

const skin = { person: '#ffd9b8', cat: '#ffffff', panda: '#26262e', bear: '#c98247' }

export async function drawCharacter(figure: Figure): Promise<Buffer> {
  const { kind, ground, clothes, apron, hat, holds } = figure
  const limb = skin[kind]
  return sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1200" viewBox="0 0 300 400">
    <rect width="300" height="400" fill="${ground}"/><circle cx="150" cy="190" r="140" fill="#fff" opacity=".34"/>
    <path d="M66 400c-2-96 20-186 84-186s86 90 84 186z" fill="${clothes}"/>
    <path d="M104 400V246q0-14 14-14h64q14 0 14 14v154z" fill="${apron}"/><path d="M118 234V208M182 234V208" stroke="${apron}" stroke-width="9"/>
    ${heads[kind](figure)}${hats[hat]}${things[holds]}
    <path d="M82 282q6 32 30 34M218 282q-6 32-30 34" stroke="${clothes}" stroke-width="28" fill="none" stroke-linecap="round"/>
    <circle cx="112" cy="316" r="15" fill="${limb}"/><circle cx="188" cy="316" r="15" fill="${limb}"/></svg>`),
  )
    .png()
    .toBuffer()
}
