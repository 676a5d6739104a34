import sharp from 'sharp'

/** A mascot: who it is, what it wears and what it holds. */
export interface Figure {
  kind: 'person' | 'cat' | 'panda' | 'bear'
  ground: string
  clothes: string
  apron: string
  hair: string
  hat: 'chef' | 'cap' | 'band' | 'none'
  holds: 'bowl' | 'cup' | 'sign'
}

/** With a chef's hat it belongs to an old master, who has a moustache too. */
export const GREY_HAIR = '#b9bec9'

/** The same colour, each of its channels (from 0 to 1) changed. */
function changed(colour: string, change: (channel: number) => number): string {
  const channels = [1, 3, 5].map((from) => Number.parseInt(colour.slice(from, from + 2), 16) / 255)
  return `rgb(${channels.map((channel) => Math.round(change(channel) * 255)).join()})`
}
const lighter = (colour: string, share: number) =>
  changed(colour, (channel) => channel + (1 - channel) * share)
/** Darker and stronger at once, which a mixture with black is not. */
const deeper = (colour: string, by: number) => changed(colour, (channel) => channel ** (1 + by))

/** The wall of a shop in one colour: light from above, tiles behind the counter, a floor to stand on. */
const shop = (ground: string) => `
  <linearGradient id="wall" x2="0" y2="1"><stop stop-color="${lighter(ground, 0.25)}"/><stop offset="1" stop-color="${deeper(ground, 0.15)}"/></linearGradient>
  <radialGradient id="light"><stop stop-color="#fff" stop-opacity=".8"/><stop offset=".7" stop-color="#fff" stop-opacity=".24"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
  <pattern id="tiles" width="36" height="18" patternUnits="userSpaceOnUse" patternTransform="translate(6 268)"><path d="M0 0H36M0 9H36M0 0V9M18 9V18" stroke="#fff" stroke-width="1.400" opacity=".5"/></pattern>
  <rect width="300" height="400" fill="url(#wall)"/><circle cx="150" cy="168" r="150" fill="url(#light)"/>
  <rect y="268" width="300" height="84" fill="${deeper(ground, 0.6)}"/><rect y="268" width="300" height="84" fill="url(#tiles)"/><rect y="262" width="300" height="7" fill="#fff" opacity=".55"/>
  <rect y="350" width="300" height="50" fill="${deeper(ground, 1.5)}"/><rect y="350" width="300" height="3" opacity=".06"/>
  <ellipse cx="150" cy="373" rx="82" ry="9" fill="#5a1e08" opacity=".2"/>`

const laughing = `<path d="M102 163q12-17 24 0M174 163q12-17 24 0" stroke="#2a1a16" stroke-width="6" fill="none" stroke-linecap="round"/>`
const awake = `
  <g fill="#2a1a16"><ellipse cx="114" cy="160" rx="9" ry="11.500"/><ellipse cx="186" cy="160" rx="9" ry="11.500"/></g>
  <g fill="#fff"><circle cx="111" cy="155.500" r="3.800"/><circle cx="183" cy="155.500" r="3.800"/><circle cx="117.500" cy="165" r="1.700" opacity=".85"/><circle cx="189.500" cy="165" r="1.700" opacity=".85"/></g>`
const eyes = ({ holds }: Figure) => (holds === 'sign' ? laughing : awake)
const cheeks = `<g fill="#ff8f7a" opacity=".5"><ellipse cx="93" cy="181" rx="13" ry="8"/><ellipse cx="207" cy="181" rx="13" ry="8"/></g>`
const smile = (y = 0) =>
  `<g transform="translate(0 ${y})"><path d="M138 180Q150 187 162 180Q163 201 150 201T138 180Z" fill="#92302b"/><path d="M143 195Q150 190 157 195Q155 201 150 201T143 195Z" fill="#ff8b7c"/></g>`

const skull = 'M66 158C66 112 102 90 150 90S234 112 234 158C234 196 200 217 150 217S66 196 66 158Z'
const shaped = (id: string, from: string, to: string) =>
  `<linearGradient id="${id}" x1=".2" x2=".8" y2="1"><stop stop-color="${from}"/><stop offset=".55" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

const heads = {
  cat: (
    figure: Figure,
  ) => `${shaped('fur', '#fffdfa', '#f2dfcf')}<clipPath id="skull"><path d="${skull}"/></clipPath>
    <path d="M80 132C72 96 74 66 84 58C98 58 124 80 134 100Z" fill="#fffdfa"/><path d="M89 112C85 92 86 78 90 73C98 75 110 88 116 98Z" fill="#ffb7a6"/>
    <path d="M220 132C228 96 226 66 216 58C202 58 176 80 166 100Z" fill="#f29a3f"/><path d="M211 112C215 92 214 78 210 73C202 75 190 88 184 98Z" fill="#ffd0ad"/>
    <g clip-path="url(#skull)"><rect x="60" y="84" width="180" height="140" fill="url(#fur)"/><path d="M166 84C170 118 196 142 240 148V80Z" fill="#f29a3f"/>${figure.hat === 'none' ? '<path d="M60 84H112C110 108 90 126 60 132Z" fill="#6b4a3a"/>' : ''}</g>
    ${eyes(figure)}${cheeks}<path d="M141 183Q150 189 159 183Q160 202 150 202T141 183Z" fill="#92302b"/><path d="M144 196Q150 191 156 196Q154 202 150 202T144 196Z" fill="#ff8b7c"/>
    <path d="M150 174V180Q144 188 133 183M150 180Q156 188 167 183" stroke="#2a1a16" stroke-width="3.600" fill="none" stroke-linecap="round" stroke-linejoin="round"/><path d="M143.500 170Q150 166.500 156.500 170Q155 176 150 177T143.500 170Z" fill="#e0604f"/>
    <path d="M74 172L52 168M75 183L54 187M226 172L248 168M225 183L246 187" stroke="#fff" stroke-width="2.600" stroke-linecap="round" opacity=".9"/>`,
  panda: () => `${shaped('fur', '#ffffff', '#e9e4de')}
    <g fill="#2c2b33"><circle cx="87" cy="96" r="27"/><circle cx="213" cy="96" r="27"/></g><g fill="#45434e"><circle cx="87" cy="98" r="14"/><circle cx="213" cy="98" r="14"/></g>
    <path d="${skull}" fill="url(#fur)"/><g fill="#2c2b33"><ellipse cx="111" cy="160" rx="20" ry="25" transform="rotate(26 111 160)"/><ellipse cx="189" cy="160" rx="20" ry="25" transform="rotate(-26 189 160)"/></g>
    <g fill="#fff"><ellipse cx="114" cy="158" rx="8.500" ry="10"/><ellipse cx="186" cy="158" rx="8.500" ry="10"/></g><g fill="#17161c"><ellipse cx="115.500" cy="159" rx="6" ry="7.500"/><ellipse cx="184.500" cy="159" rx="6" ry="7.500"/></g><g fill="#fff"><circle cx="113.500" cy="156" r="2.400"/><circle cx="182.500" cy="156" r="2.400"/></g>
    ${cheeks}${smile(5)}<ellipse cx="150" cy="177" rx="10" ry="7" fill="#2c2b33"/><ellipse cx="147" cy="174.500" rx="3.500" ry="1.800" fill="#fff" opacity=".5"/>`,
  bear: (figure: Figure) => `${shaped('fur', '#cf8a4e', '#b06a33')}
    <g fill="#b9733c"><circle cx="88" cy="98" r="26"/><circle cx="212" cy="98" r="26"/></g><g fill="#f2c99c"><circle cx="88" cy="100" r="13"/><circle cx="212" cy="100" r="13"/></g>
    <path d="${skull}" fill="url(#fur)"/><ellipse cx="150" cy="187" rx="35" ry="25" fill="#fbe3c2"/>${eyes(figure)}${cheeks}${smile(6)}<path d="M150 178V186" stroke="#3a2116" stroke-width="3.600"/><ellipse cx="150" cy="174" rx="11" ry="7.500" fill="#3a2116"/><ellipse cx="147" cy="171.500" rx="4" ry="2" fill="#fff" opacity=".5"/>`,
  person: (figure: Figure) => {
    const { hair, hat } = figure
    const isMaster = hat === 'chef' && hair === GREY_HAIR
    const shine = lighter(hair, 0.16)
    return `${shaped('skin', '#ffdcbc', '#f6bf96')}
    ${hat === 'none' ? `<g fill="${hair}"><circle cx="88" cy="84" r="26"/><circle cx="212" cy="84" r="26"/></g><g fill="none" stroke="${shine}" stroke-width="5" stroke-linecap="round"><path d="M74 80q6-12 18-12M198 80q6-12 18-12"/></g>` : ''}
    <path d="M62 166C54 108 92 76 150 76S246 108 238 166C236 192 222 204 208 206H92C78 204 64 192 62 166Z" fill="${hair}"/>
    <g fill="#f6bf96"><circle cx="74" cy="166" r="13"/><circle cx="226" cy="166" r="13"/></g>
    <path d="M76 154C76 118 106 98 150 98S224 118 224 154C224 194 194 215 150 215S76 194 76 154Z" fill="url(#skin)"/>
    ${
      hat === 'none'
        ? `<path d="M70 152C72 104 106 82 150 82S228 104 230 152C206 146 190 132 182 114C162 134 122 148 70 152Z" fill="${hair}"/><path d="M92 118Q112 98 142 96" stroke="${shine}" stroke-width="6" fill="none" stroke-linecap="round"/>`
        : `<path d="M72 150C70 104 104 82 150 82S230 104 228 150C218 146 210 136 208 124H92C90 136 82 146 72 150Z" fill="${hair}"/>`
    }
    ${eyes(figure)}${cheeks}<path d="M146 171q4 3 8 0" stroke="#e09468" stroke-width="3.600" fill="none" stroke-linecap="round"/>
    ${isMaster ? `${smile(5)}<path d="M150 180C142 172 126 174 118 186C130 192 142 190 150 184C158 190 170 192 182 186C174 174 158 172 150 180Z" fill="${lighter(hair, 0.25)}"/><g stroke="${hair}" stroke-width="6" stroke-linecap="round" fill="none"><path d="M102 142q11-7 23 0M175 142q12-7 23 0"/></g>` : smile(2)}`
  },
}

const hats = {
  chef: `<path d="M92 100C58 88 62 44 96 46C102 18 142 12 156 30C180 12 216 28 210 54C236 66 226 98 208 100L206 112Q150 96 94 112Z" fill="#fff"/><path d="M92 98Q150 80 208 98L206 118Q150 100 94 118Z" fill="#e8edf6"/><path d="M122 84q-4-16 2-28M150 80V54M178 84q4-16-2-28" stroke="#dfe5f0" stroke-width="4" stroke-linecap="round" fill="none"/>`,
  cap: `<path d="M78 118C78 72 108 50 150 50S222 72 222 118Q150 96 78 118Z" fill="#ee4f3e"/><path d="M150 50V100M112 58q-12 20-10 50M188 58q12 20 10 50" stroke="#d23a2c" stroke-width="2.600" fill="none"/><circle cx="150" cy="50" r="6" fill="#d23a2c"/>
    <path d="M74 116Q150 90 226 116Q240 124 226 130Q150 106 74 130Q60 124 74 116Z" fill="#c93226"/><circle cx="150" cy="82" r="13" fill="#fff"/><path d="M141 81h18q0 9-9 9t-9-9z" fill="#ee4f3e"/>`,
  band: `<clipPath id="brow"><path d="M64 158C64 110 102 88 150 88S236 110 236 158Z"/></clipPath><g clip-path="url(#brow)"><path d="M56 128Q150 98 244 128V108Q150 78 56 108Z" fill="#3358d4"/><path d="M56 118Q150 88 244 118" stroke="#fff" stroke-width="5" stroke-dasharray="1 13" stroke-linecap="round" fill="none"/><path d="M56 130Q150 100 244 130V127Q150 97 56 127Z" fill="#5a1e08" opacity=".25"/></g>
    <path d="M226 116C240 102 256 100 264 105C260 114 246 121 230 121ZM228 119C244 121 253 131 255 142C243 142 231 133 225 122Z" fill="#3358d4"/><circle cx="228" cy="118" r="7.500" fill="#4a6ce0"/>`,
  none: '',
}

const things = {
  bowl: `<g transform="translate(218 262) scale(.92)"><path d="M-12-34q-7-9 0-17t0-15M6-32q-7-9 0-17t0-15" stroke="#fff" stroke-width="5" stroke-linecap="round" fill="none" opacity=".85"/>
    <ellipse cy="-8" rx="34" ry="10" fill="#8c3f16"/><path d="M-26-9q7-8 13 0t13 0 13 0 13 0" stroke="#ffdf9e" stroke-width="6" fill="none" stroke-linecap="round"/><path d="M-20-3q7-7 13 0t13 0 13 0" stroke="#f5c777" stroke-width="5" fill="none" stroke-linecap="round"/>
    <ellipse cx="17" cy="-13" rx="9" ry="6.500" fill="#fffdf5"/><circle cx="17" cy="-13.500" r="3.800" fill="#ffa52c"/><path d="M-17-15l6-3M-6-17l4 3" stroke="#5aa845" stroke-width="3.500" stroke-linecap="round"/>
    <path d="M-36-9C-36 16-22 27-14 29H14C22 27 36 16 36-9C22 3-22 3-36-9Z" fill="#2f5fb0"/><path d="M-35.500-3C-22 9 22 9 35.500-3L33 6C18 16-18 16-33 6Z" fill="#f4f7fd"/><path d="M-13 28h26l2 5h-30z" fill="#234a8d"/></g>`,
  cup: `<g transform="translate(216 252)"><path d="M4-36L16-66" stroke="#ee4f3e" stroke-width="6" stroke-linecap="round"/><path d="M-22-34H22L16 34A7 7 0 0 1 9 40H-9A7 7 0 0 1-16 34Z" fill="#fff" opacity=".72"/><path d="M-20-18H20L15.500 31A5 5 0 0 1 10 36H-10A5 5 0 0 1-15.500 31Z" fill="#ffae2f"/><path d="M-20-18H20L18.500-4H-18.500Z" fill="#ffcc5c"/>
    <g fill="#fff" opacity=".65"><rect x="-13" y="-13" width="13" height="13" rx="3" transform="rotate(-12 -7 -7)"/><rect x="2" y="-8" width="13" height="13" rx="3" transform="rotate(14 8 -2)"/></g><circle cx="22" cy="-30" r="12" fill="#ffd640"/><circle cx="22" cy="-30" r="9" fill="#fff3b8"/><path d="M22-39V-21M14-34.500L30-25.500M14-25.500L30-34.500" stroke="#ffd640" stroke-width="2"/></g>`,
  sign: `<g transform="translate(216 250) rotate(7)"><path d="M0 18V58" stroke="#b4733a" stroke-width="8" stroke-linecap="round"/><rect x="-32" y="-36" width="64" height="58" rx="13" fill="#fffaf0"/><rect x="-27.500" y="-31.500" width="55" height="49" rx="9" fill="none" stroke="#ffd2b3" stroke-width="3"/><path d="M0 12C-20-1-23-17-11-19C-4-20-1-15 0-12C1-15 4-20 11-19C23-17 20-1 0 12Z" fill="#ee4f3e"/></g>`,
}

/** Arms, legs and what covers them: fur, or a person's clothes. */
const wear = ({ kind, clothes, apron }: Figure) =>
  ({
    person: { sleeve: clothes, paw: '#fbcfa6', body: clothes, leg: '#3a3f55', foot: '#ffffff', apron },
    cat: {
      sleeve: '#fff8f0',
      paw: '#ffffff',
      body: '#fffaf4',
      leg: '#f8ece0',
      foot: '#fffaf4',
      apron: clothes,
    },
    panda: {
      sleeve: '#2c2b33',
      paw: '#2c2b33',
      body: '#fbf8f4',
      leg: '#2c2b33',
      foot: '#2c2b33',
      apron: clothes,
    },
    bear: {
      sleeve: '#c07a40',
      paw: '#cf8a4e',
      body: '#c98247',
      leg: '#b9733c',
      foot: '#cf8a4e',
      apron: clothes,
    },
  })[kind]

function characterDrawing(figure: Figure): string {
  const { kind, ground, hat, holds } = figure
  const { sleeve, paw, body, leg, foot, apron } = wear(figure)
  const sign = apron === '#ffffff' || apron === '#fff6e6' ? '#f2a488' : '#fff6e4'
  return `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1200" viewBox="0 0 300 400">${shop(ground)}<g${holds === 'cup' ? ' transform="matrix(-1 0 0 1 300 0)"' : ''}>
    <clipPath id="torso"><path d="M108 240C108 214 126 204 150 204S192 214 192 240L200 314C202 338 180 346 150 346S98 338 100 314Z"/></clipPath>
    ${kind === 'cat' ? '<path d="M192 326C230 330 248 312 242 286" stroke="#fff8f0" stroke-width="17" stroke-linecap="round" fill="none"/><path d="M244 300C245 296 244 290 242 286" stroke="#f29a3f" stroke-width="17" stroke-linecap="round" fill="none"/>' : ''}
    <path d="M127 330V356M173 330V356" stroke="${leg}" stroke-width="32" stroke-linecap="round"/><g fill="${foot}"><ellipse cx="124" cy="364" rx="21" ry="11"/><ellipse cx="176" cy="364" rx="21" ry="11"/></g>
    <path d="M120 244C96 254 66 244 56 214" stroke="${sleeve}" stroke-width="29" stroke-linecap="round" fill="none"/>
    <g clip-path="url(#torso)"><rect x="90" y="196" width="120" height="160" fill="${body}"/><path d="M118 236Q150 246 182 236L204 330Q150 352 96 330Z" fill="${apron}"/><path d="M122 240L108 200M178 240L192 200" stroke="${apron}" stroke-width="9"/>
      <path d="M96 276Q150 292 204 276V284Q150 300 96 284Z" opacity=".16"/><ellipse cx="150" cy="206" rx="62" ry="19" fill="#5a1e08" opacity=".2"/></g>
    <path d="M136 256H164C164 267 158 272 150 272S136 267 136 256Z" fill="${sign}"/><path d="M143 251q-3-4 0-7M150 251q-3-4 0-7M157 251q-3-4 0-7" stroke="${sign}" stroke-width="2.200" fill="none" stroke-linecap="round"/>
    ${heads[kind](figure)}${hats[hat]}
    <path d="M187 247C204 256 214 266 214 282" stroke="#5a1e08" stroke-width="31" stroke-linecap="round" fill="none" opacity=".08"/><path d="M187 246C204 255 214 265 214 280" stroke="${sleeve}" stroke-width="29" stroke-linecap="round" fill="none"/>
    ${things[holds]}<path d="M203 292q13 8 26 0" stroke="${paw}" stroke-width="19" stroke-linecap="round" fill="none"/>
    <circle cx="53" cy="205" r="18.500" fill="${paw}"/>${kind === 'person' ? `<path d="M44 192V178M53 189V173M62 191V177" stroke="${paw}" stroke-width="9.500" stroke-linecap="round"/><path d="M68 205L76 196" stroke="${paw}" stroke-width="9.500" stroke-linecap="round"/>` : `<g fill="${kind === 'cat' ? '#ffb3a4' : '#ffd9b8'}"><ellipse cx="53" cy="211" rx="7.500" ry="6"/><circle cx="43" cy="203" r="3.300"/><circle cx="51" cy="197.500" r="3.300"/><circle cx="60" cy="199.500" r="3.300"/></g>`}
  </g></svg>`
}

export async function drawCharacter(figure: Figure): Promise<Buffer> {
  return sharp(Buffer.from(characterDrawing(figure)))
    .png()
    .toBuffer()
}
