/*
 * Holds drawings of goods as pieces of SVG markup and merges them with the general pictures under
 * one set of names. A piece has no svg root: the code that shows it wraps it and scales its square
 * to the place. Within a piece, later shapes cover earlier ones, so shadows and backs come first.
 * Repeated parts, such as flowers and dates, are built from small tables once, when the module
 * loads. A date is drawn around 0, 0, turned and then moved: the row 46, 102, -18 puts it at 46,
 * 102, tilted by 18 degrees.
 */
import { pictures } from './pictures'

/** More that a shop sells, on the same square of 200 by 200. */
const goods = {
  bubbleTea: `
    <ellipse cx="100" cy="191" rx="50" ry="7" fill="#000" opacity=".15"/>
    <path d="M112 62L130 4" stroke="#3d7f6a" stroke-width="13" stroke-linecap="round"/>
    <path d="M52 54h96l-11 124a12 12 0 0 1-12 11H75a12 12 0 0 1-12-11z" fill="#fff" opacity=".72"/>
    <path d="M56 84h88l-8 92a9 9 0 0 1-9 8H73a9 9 0 0 1-9-8z" fill="#d9a06a"/><path d="M56 84h88l-3 34q-20 14-42 0t-40 2z" fill="#f2d3ac"/>
    <g fill="#3a1d12"><circle cx="76" cy="170" r="8"/><circle cx="94" cy="174" r="8"/><circle cx="112" cy="173" r="8"/><circle cx="126" cy="164" r="8"/><circle cx="85" cy="156" r="8"/><circle cx="104" cy="158" r="8"/><circle cx="120" cy="146" r="8"/><circle cx="74" cy="142" r="7"/></g>
    <g fill="#fff" opacity=".5"><circle cx="73" cy="167" r="2"/><circle cx="91" cy="171" r="2"/><circle cx="109" cy="170" r="2"/><circle cx="101" cy="155" r="2"/></g>
    <path d="M44 42q56-26 112 0v12a6 6 0 0 1-6 6H50a6 6 0 0 1-6-6z" fill="#fff"/><path d="M44 46h112v8a6 6 0 0 1-6 6H50a6 6 0 0 1-6-6z" fill="#dfe9e4"/>
    <path d="M66 70l9 100" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".65"/>`,
  burger: `
    <ellipse cx="100" cy="184" rx="84" ry="8" fill="#000" opacity=".16"/>
    <path d="M22 142h156v14a24 24 0 0 1-24 24H46a24 24 0 0 1-24-24z" fill="#e0974a"/><path d="M22 142h156v8H22z" fill="#c87a31"/>
    <rect x="16" y="116" width="168" height="28" rx="14" fill="#6a3218"/><path d="M28 124h120" stroke="#8c4a29" stroke-width="6" stroke-linecap="round"/>
    <path d="M20 108h160l-26 20-18-14-20 26-22-24-22 12z" fill="#ffc93c"/>
    <path d="M14 104q12-14 24-4 12-12 24 0 12-12 24 0 13-12 26 0 12-12 24 0 12-12 24 0 14-8 26 4-6 14-20 10-12 8-26 0-14 8-28 0-14 8-26 0-14 8-26 0-14 8-26 0-12 4-16-10z" fill="#58b04a"/>
    <path d="M30 92h60a30 8 0 0 1-60 4zM104 92h64a32 8 0 0 1-64 4z" fill="#e8483b"/>
    <path d="M20 88c0-46 36-70 80-70s80 24 80 70a6 6 0 0 1-6 6H26a6 6 0 0 1-6-6z" fill="#eda454"/><path d="M36 70c6-26 30-40 58-41" stroke="#fbd09a" stroke-width="8" stroke-linecap="round" fill="none"/>
    <g fill="#fff0cf"><ellipse cx="74" cy="46" rx="6" ry="3.600" transform="rotate(-24 74 46)"/><ellipse cx="104" cy="38" rx="6" ry="3.600"/><ellipse cx="134" cy="50" rx="6" ry="3.600" transform="rotate(28 134 50)"/><ellipse cx="96" cy="64" rx="6" ry="3.600" transform="rotate(10 96 64)"/><ellipse cx="150" cy="74" rx="6" ry="3.600" transform="rotate(44 150 74)"/><ellipse cx="122" cy="70" rx="6" ry="3.600" transform="rotate(-16 122 70)"/></g>`,
  dallah: `
    <ellipse cx="94" cy="190" rx="78" ry="7" fill="#000" opacity=".16"/>
    <path d="M118 84q52-8 46 44-6 34-40 34" fill="none" stroke="#b97a1e" stroke-width="11" stroke-linecap="round"/>
    <path d="M62 92C46 86 30 70 24 44q-2-8 6-6 10 24 42 34z" fill="#d6962f"/>
    <path d="M70 78h50c0 22 20 34 20 68 0 26-14 40-30 40H80c-16 0-30-14-30-40 0-34 20-46 20-68z" fill="#eab04a"/>
    <path d="M62 128q-6 24 6 42" stroke="#ffe0a0" stroke-width="7" stroke-linecap="round" fill="none"/>
    <path d="M52 138q43 16 86 0" stroke="#b97a1e" stroke-width="4" fill="none"/><path d="M53 150q42 16 84 0" stroke="#b97a1e" stroke-width="4" fill="none"/>
    <path d="M66 78q0-22 29-38 29 16 29 38z" fill="#d6962f"/><path d="M64 74h62v9H64z" fill="#b97a1e"/>
    <path d="M95 42V24" stroke="#b97a1e" stroke-width="5"/><circle cx="95" cy="20" r="8" fill="#ffd67a"/>
    <path d="M148 160h40q-2 26-14 28h-12q-12-2-14-28z" fill="#fff"/><path d="M150 168h36l-2 8h-32z" fill="#2f8f75"/><ellipse cx="168" cy="160" rx="20" ry="5" fill="#7a4a22"/>`,
  lantern: `
    <path d="M100 4v24" stroke="#ffd67a" stroke-width="5"/><circle cx="100" cy="32" r="9" fill="none" stroke="#ffd67a" stroke-width="5"/>
    <path d="M72 66q2-26 28-26t28 26z" fill="#e9a93a"/><path d="M60 64h80l6 12H54z" fill="#c98222"/>
    <path d="M60 76h80l8 74H52z" fill="#fff1b8"/><path d="M60 76h80l8 74H52z" fill="#ffb836" opacity=".5"/>
    <circle cx="100" cy="118" r="30" fill="#fffbe6" opacity=".9"/><path d="M100 94c14 14 16 26 12 34-4 9-20 9-24 0-4-8 2-14 12-34z" fill="#ff9d2e"/><path d="M100 112c6 6 7 12 5 16-2 4-8 4-10 0-2-4 1-8 5-16z" fill="#fff3c2"/>
    <g fill="none" stroke="#c98222" stroke-width="5"><path d="M60 76l-8 74M140 76l8 74M82 76l-5 74M118 76l5 74"/><path d="M56 112h88" opacity=".7"/></g>
    <path d="M50 150h100l6 14H44z" fill="#c98222"/><path d="M58 164h84l-8 16H66z" fill="#e9a93a"/><path d="M100 180v14" stroke="#ffd67a" stroke-width="5" stroke-linecap="round"/>`,
  sushi: `
    <ellipse cx="100" cy="178" rx="92" ry="8" fill="#000" opacity=".14"/><path d="M8 146h184l-10 24H18z" fill="#5b3422"/><path d="M8 146h184v9H8z" fill="#7c4a30"/>
    <g><path d="M16 118q0-18 20-18h50q20 0 20 18v18q0 10-12 10H28q-12 0-12-10z" fill="#fffdf7"/><path d="M12 112q4-34 46-36 46-2 54 28-14 16-48 14-34 4-52-6z" fill="#ff7a4d"/><path d="M30 86l10 30M52 78l10 38M76 78l8 36" stroke="#ffd0bb" stroke-width="6" stroke-linecap="round"/></g>
    <g><rect x="118" y="78" width="68" height="68" rx="18" fill="#1f3b33"/><ellipse cx="152" cy="84" rx="34" ry="16" fill="#fffdf7"/><circle cx="142" cy="80" r="7" fill="#ff8a2b"/><circle cx="156" cy="77" r="7" fill="#ff8a2b"/><circle cx="166" cy="85" r="7" fill="#ff8a2b"/><circle cx="150" cy="89" r="7" fill="#ff8a2b"/></g>
    <g stroke-linecap="round" stroke-width="6"><path d="M28 52L186 30" stroke="#a23a2a"/><path d="M32 64L188 46" stroke="#c54b37"/></g>`,
  sneaker: `
    <ellipse cx="100" cy="168" rx="92" ry="8" fill="#000" opacity=".15"/>
    <path d="M14 74q8-16 26-6 18 12 38-8l12-10q8 30 40 44 48 10 56 24 6 14 2 26H12q-6-40 2-70z" fill="#ff5d4d"/>
    <path d="M110 88q26 16 44 18 28 6 34 18-30 8-62-8-26-12-36-10z" fill="#fff" opacity=".92"/><path d="M14 74q8-16 26-6 4 30-8 50H11q-2-24 3-44z" fill="#1f2a5c"/>
    <path d="M8 138h182q6 22-14 24H20q-14-2-12-24z" fill="#fff"/><path d="M8 138h182v7H8z" fill="#dfe4f2"/><path d="M30 162v-8M52 162v-8M74 162v-8M96 162v-8M118 162v-8M140 162v-8M162 162v-8" stroke="#c6cee6" stroke-width="5"/>
    <path d="M84 62l18-12M94 74l18-14M106 84l16-14" stroke="#fff" stroke-width="6" stroke-linecap="round"/><path d="M36 112q34 14 74 0-20 24-74 14z" fill="#ffd24a"/>`,
  bouquet: `
    <ellipse cx="100" cy="191" rx="44" ry="6" fill="#000" opacity=".15"/>
    <g stroke="#3f7f4f" stroke-width="6" stroke-linecap="round"><path d="M100 120L70 60M100 120L100 44M100 120L134 62"/></g>
    <g fill="#5ca765"><ellipse cx="44" cy="92" rx="24" ry="10" transform="rotate(34 44 92)"/><ellipse cx="158" cy="92" rx="24" ry="10" transform="rotate(-34 158 92)"/><ellipse cx="76" cy="30" rx="18" ry="8" transform="rotate(60 76 30)"/><ellipse cx="132" cy="30" rx="18" ry="8" transform="rotate(-58 132 30)"/></g>
    ${[
      [62, 64, 27, '#ff7d97', '#e4476b'],
      [138, 64, 27, '#ffb04d', '#ec8423'],
      [100, 42, 28, '#ff5d6e', '#d2304a'],
      [100, 88, 27, '#fff', '#ffd7df'],
    ]
      .map(
        ([x, y, r, petal, heart]) =>
          `<g transform="translate(${x} ${y})"><circle r="${r}" fill="${petal}"/><path d="M-14-4q4-14 16-12t12 14-12 14-14-6 4-14 10-10" fill="none" stroke="${heart}" stroke-width="5" stroke-linecap="round"/></g>`,
      )
      .join('')}
    <path d="M46 108q54 26 108 0l-34 78q-20 10-40 0z" fill="#fff4dd"/><path d="M46 108q54 26 108 0l-14 32q-40 20-80 0z" fill="#f6dfb2"/><path d="M72 146q28 12 56 0l-5 12q-23 10-46 0z" fill="#e8483b"/>`,
  perfume: `
    <ellipse cx="100" cy="190" rx="62" ry="7" fill="#000" opacity=".16"/>
    <rect x="78" y="10" width="44" height="40" rx="7" fill="#2a2438"/><path d="M84 16h7v28h-7z" fill="#6b6285"/><rect x="84" y="50" width="32" height="14" fill="#e6b95c"/>
    <path d="M52 64h96a12 12 0 0 1 12 12v98a12 12 0 0 1-12 12H52a12 12 0 0 1-12-12V76a12 12 0 0 1 12-12z" fill="#fff" opacity=".78"/>
    <path d="M48 98h104v74a6 6 0 0 1-6 6H54a6 6 0 0 1-6-6z" fill="#f0a6b8"/><path d="M48 98q26 12 52 0t52 0v14H48z" fill="#f8c9d4"/>
    <rect x="70" y="112" width="60" height="44" rx="4" fill="#fffaf2"/><path d="M100 120c12 8 12 20 0 28-12-8-12-20 0-28z" fill="#d96a86"/><path d="M52 76v92" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".8"/>`,
  dates: `
    <ellipse cx="100" cy="182" rx="88" ry="8" fill="#000" opacity=".15"/><path d="M10 118h180q-8 58-64 60H74q-56-2-64-60z" fill="#e2b25a"/><path d="M10 118h180l-3 14H13z" fill="#f4d48e"/><path d="M34 150q66 20 132 0" stroke="#b98326" stroke-width="5" fill="none"/>
    ${[
      [46, 102, -18],
      [82, 100, 12],
      [118, 101, -10],
      [154, 102, 20],
      [64, 74, 8],
      [100, 72, -16],
      [136, 74, 14],
      [82, 48, -10],
      [118, 48, 12],
      [100, 26, -4],
    ]
      .map(
        ([x, y, turn]) =>
          `<g transform="translate(${x} ${y}) rotate(${turn})"><ellipse rx="21" ry="14" fill="#6b2f17"/><path d="M-13-4q12-8 25-1" stroke="#b5653c" stroke-width="4" fill="none" stroke-linecap="round"/></g>`,
      )
      .join('')}`,
} as const satisfies Record<string, string>

/**
 * On a shared name the later spread wins, so an entry in goods would silently replace the general
 * picture. A new drawing must fit the square of 200: in a wide ad with one product, the side of
 * 792 makes a unit 3.96 pixels, and the shadow of the bubble tea at y 191 lands about 756 below
 * the top of the stage. The markup enters the ad's SVG as it is, so an unclosed tag would spoil
 * the whole ad. The goods use no ids, which lets one drawing appear several times in the same ad.
 */
export const showcasePictures = { ...pictures, ...goods }
/**
 * Made from the keys, so an offer that names a removed or renamed drawing of the goods no longer
 * compiles. This relies on goods being checked with satisfies: an annotation as a Record of
 * strings would widen the keys to any string. The check matters because the lookup in artOf has no
 * fallback, and a name without a drawing would put the word undefined into the markup.
 */
export type ShowcasePicture = keyof typeof showcasePictures
