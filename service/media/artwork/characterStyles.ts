import sharp from 'sharp'

/** The same cat in each style that a character can be made in: head and shoulders on a square of 200. */

/** The same numbers between 0 and 1 every time. */
function dice(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
}

const skull = 'M40 112C40 78 66 60 100 60S160 78 160 112C160 142 134 158 100 158S40 142 40 112Z'

const cartoon = `
  <rect width="200" height="200" fill="#ffd9bd"/><circle cx="100" cy="104" r="86" fill="#fff" opacity=".5"/>
  <path d="M62 210C62 172 76 154 100 154S138 172 138 210Z" fill="#fffaf4"/><path d="M76 176Q100 184 124 176L134 210H66Z" fill="#3358d4"/><path d="M78 178L70 154M122 178L130 154" stroke="#3358d4" stroke-width="7"/>
  <path d="M50 94C45 66 47 44 54 38C64 38 80 54 88 68Z" fill="#fffdfa"/><path d="M57 80C54 64 55 54 58 50C64 52 72 61 76 68Z" fill="#ffb7a6"/><path d="M150 94C155 66 153 44 146 38C136 38 120 54 112 68Z" fill="#f29a3f"/><path d="M143 80C146 64 145 54 142 50C136 52 128 61 124 68Z" fill="#ffd0ad"/>
  <clipPath id="skull"><path d="${skull}"/></clipPath><g clip-path="url(#skull)"><rect x="36" y="56" width="128" height="106" fill="#fffdfa"/><path d="M112 56C115 82 134 100 166 104V56Z" fill="#f29a3f"/><path d="M36 90Q100 66 164 90V74Q100 50 36 74Z" fill="#3358d4"/><path d="M36 82Q100 58 164 82" stroke="#fff" stroke-width="3.600" stroke-dasharray="1 9" stroke-linecap="round" fill="none"/></g>
  <g fill="#2a1a16"><ellipse cx="73" cy="114" rx="7" ry="9"/><ellipse cx="127" cy="114" rx="7" ry="9"/></g><g fill="#fff"><circle cx="70.500" cy="110.500" r="3"/><circle cx="124.500" cy="110.500" r="3"/></g><g fill="#ff8f7a" opacity=".5"><ellipse cx="58" cy="130" rx="10" ry="6"/><ellipse cx="142" cy="130" rx="10" ry="6"/></g>
  <path d="M93 131Q100 136 107 131Q108 147 100 147T93 131Z" fill="#92302b"/><path d="M95 142Q100 138 105 142Q103 147 100 147T95 142Z" fill="#ff8b7c"/><path d="M100 125V129Q95 135 87 131M100 129Q105 135 113 131" stroke="#2a1a16" stroke-width="2.800" fill="none" stroke-linecap="round"/><path d="M95 122Q100 119 105 122Q104 127 100 128T95 122Z" fill="#e0604f"/>`

const star = (x: number, y: number, r: number) =>
  `<path transform="translate(${x} ${y}) scale(${r})" d="M0-1Q.12-.12 1 0 .12.12 0 1-.12.12-1 0-.12-.12 0-1Z"/>`
const animeEye = `<ellipse cx="70" cy="112" rx="15" ry="19" fill="#fff"/><ellipse cx="71" cy="113" rx="12.500" ry="17" fill="url(#iris)"/><ellipse cx="71" cy="111" rx="6" ry="9" fill="#2b1033"/><ellipse cx="66" cy="104" rx="5.500" ry="6.500" fill="#fff"/><circle cx="76" cy="121" r="2.800" fill="#fff"/>
  <path d="M50 104L54 108Q57 93 70 92T87 104" stroke="#3a1d3c" stroke-width="4.600" fill="none" stroke-linecap="round" stroke-linejoin="round"/><path d="M60 82Q68 77 78 80" stroke="#4a2740" stroke-width="2.400" fill="none" stroke-linecap="round"/>`
const face =
  'M38 112C36 78 62 56 100 56S164 78 162 112L170 126 158 127C152 150 128 161 100 161S48 150 42 127L30 126Z'
const anime = `
  <linearGradient id="sky" x2=".6" y2="1"><stop stop-color="#b9c6ff"/><stop offset="1" stop-color="#ffc7e6"/></linearGradient><linearGradient id="iris" x2="0" y2="1"><stop stop-color="#4a2a8a"/><stop offset=".55" stop-color="#9a5ae0"/><stop offset="1" stop-color="#ffa5d8"/></linearGradient>
  <rect width="200" height="200" fill="url(#sky)"/><g fill="#fff" opacity=".35"><path d="M100 100L-20 20V70ZM100 100L30-20H70ZM100 100L150-20H190ZM100 100L220 60V110Z"/></g>
  <g stroke="#4a2740" stroke-width="2.400" stroke-linejoin="round"><path d="M60 212C60 176 76 156 100 156S140 176 140 212Z" fill="#fff"/><path d="M72 166L100 194L128 166L140 178L112 212H88L60 178Z" fill="#4a5fd8"/><path d="M92 186h16l4 16H88z" fill="#ff6f91"/>
  <path d="M46 96C40 60 42 34 50 24C64 28 82 48 92 68Z" fill="#fff"/><path d="M154 96C160 60 158 34 150 24C136 28 118 48 108 68Z" fill="#ff9f45"/><path d="M54 82C52 60 53 48 56 42C64 47 74 58 80 68ZM146 82C148 60 147 48 144 42C136 47 126 58 120 68Z" fill="#ffb3c8" stroke="none"/><path d="${face}" fill="#fff"/></g>
  <clipPath id="face"><path d="${face}"/></clipPath><g clip-path="url(#face)"><path d="M112 50C114 74 132 92 176 98V50Z" fill="#ff9f45"/><path d="M24 126Q100 196 176 126V170H24Z" fill="#d9c6ec" opacity=".6"/></g><path d="${face}" fill="none" stroke="#4a2740" stroke-width="2.400" stroke-linejoin="round"/>
  <path d="M101 57C94 65 93 74 97 82M88 59C82 65 80 72 82 78" stroke="#4a2740" stroke-width="2" fill="none" stroke-linecap="round"/>
  ${animeEye}<g transform="matrix(-1 0 0 1 200 0)">${animeEye}</g><g fill="#ff8fb4" opacity=".7"><ellipse cx="52" cy="136" rx="9" ry="5"/><ellipse cx="148" cy="136" rx="9" ry="5"/></g>
  <path d="M97 131h6l-3 3z" fill="#e0604f"/><path d="M90 138Q95 142 100 138Q105 142 110 138Q109 152 100 152T90 138Z" fill="#c93f5c" stroke="#4a2740" stroke-width="2.200" stroke-linejoin="round"/><path d="M94 149Q100 143 106 149Q104 152 100 152T94 149Z" fill="#ff9fb0"/>
  <g fill="#fff">${star(24, 40, 13)}${star(178, 60, 9)}${star(170, 26, 6)}${star(22, 92, 6)}</g>`

const WHITE = ['#ffffff', '#fbf7f2', '#eee5dc', '#dfd2c6'] as const
const ORANGE = ['#f0a257', '#e48c3a', '#d0742a', '#f7bf83'] as const

/** Hair by hair, from the nose outwards; the short ones of the face lie on top. */
function fur(): string {
  const roll = dice(77)
  const hairs = Array.from({ length: 9000 }, (_, index) => {
    const far = Math.sqrt(1 - index / 9000)
    const angle = roll() * 6.283
    const [x, y] = [100 + Math.cos(angle) * far * 59, 110 + Math.sin(angle) * far * 48]
    const isPatch = x > 108 + Math.max(0, y - 66) * 0.75 && y < 112
    const shade = Math.min(3, Math.floor(roll() * (far > 0.8 || y > 146 ? 4.8 : 2.7)))
    const turn = Math.atan2(y - 122, x - 100) + (roll() - 0.5) * 0.7
    const long = 2.5 + far * 4.5
    const end = `${(Math.cos(turn) * long).toFixed(1)} ${(Math.sin(turn) * long).toFixed(1)}`
    return `<path d="M${x.toFixed(1)} ${y.toFixed(1)}l${end}" stroke="${(isPatch ? ORANGE : WHITE)[shade]}"/>`
  })
  return `<g stroke-width=".9" stroke-linecap="round">${hairs.join('')}</g>`
}
const realEye = `<path d="M58 111Q64 98 75 98T89 110Q83 120 72 120T58 111Z" fill="#3a2318"/><path d="M60.500 110.500Q66 100 75 100T86.500 110Q81.500 118 72.500 118T60.500 110.500Z" fill="url(#amber)"/><ellipse cx="74" cy="109" rx="5.600" ry="7.600" fill="#120b08"/><circle cx="70.500" cy="104.500" r="2.800" fill="#fff"/><circle cx="78" cy="113" r="1.200" fill="#fff" opacity=".6"/>`
const realCat = `
  <radialGradient id="amber"><stop stop-color="#ffe48a"/><stop offset=".6" stop-color="#d6a63a"/><stop offset="1" stop-color="#7d5a17"/></radialGradient>
  <path d="M46 96C41 64 44 40 52 32C66 37 82 54 92 74Z" fill="#f3ebe3"/><path d="M154 96C159 64 156 40 148 32C134 37 118 54 108 74Z" fill="#e48c3a"/><path d="M54 84C51 64 53 51 57 46C65 51 75 62 80 72ZM146 84C149 64 147 51 143 46C135 51 125 62 120 72Z" fill="#f0b9a4"/>
  <g stroke="#fffaf2" stroke-width="1.100" stroke-linecap="round"><path d="M55 84l5-24M59 84l7-20M64 81l8-15M69 79l7-9M145 84l-5-24M141 84l-7-20M136 81l-8-15M131 79l-7-9"/></g>
  <ellipse cx="100" cy="110" rx="60" ry="49" fill="#eee5dc"/>${fur()}${realEye}<g transform="matrix(-1 0 0 1 200 0)">${realEye}</g>
  <path d="M91 124Q100 119.500 109 124Q107 132 100 134.500Q93 132 91 124Z" fill="#e08c7c"/><path d="M95 124q5-2 9 0" stroke="#fbcabd" stroke-width="1.800" fill="none" stroke-linecap="round"/><path d="M100 134.500V139Q94 147 84 143M100 139Q106 147 116 143" stroke="#8a5a48" stroke-width="1.700" fill="none" stroke-linecap="round"/>
  <g stroke="#fff" stroke-width=".9" stroke-linecap="round" fill="none"><path d="M80 136Q52 128 24 134M80 140Q52 140 26 150M120 136Q148 128 176 134M120 140Q148 140 174 150M82 143Q58 150 38 162M118 143Q142 150 162 162"/></g>`
const realistic = `
  <radialGradient id="room" cx=".4" cy=".3" r="1"><stop stop-color="#c9a27c"/><stop offset="1" stop-color="#6d4a33"/></radialGradient><filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="6"/></filter>
  <rect width="200" height="200" fill="url(#room)"/><g filter="url(#soft)"><circle cx="30" cy="40" r="16" fill="#ffd991"/><circle cx="174" cy="34" r="20" fill="#ffcf7a"/><circle cx="184" cy="96" r="11" fill="#ffe9b8" opacity=".7"/><rect y="168" width="200" height="40" fill="#4a2f20"/></g>
  <path d="M50 214C52 174 74 150 100 150S148 174 150 214Z" fill="#e9dfd5"/><path d="M72 214C76 180 86 158 100 156S124 180 128 214Z" fill="#fffaf4"/>${realCat}`

const chibi = `
  <rect width="200" height="200" fill="#ffe28a"/><g fill="#fff" opacity=".6">${[24, 72, 128, 176].flatMap((x, column) => [20, 68, 116, 164].map((y) => `<circle cx="${x}" cy="${y + (column % 2) * 24}" r="5"/>`)).join('')}</g>
  <g stroke="#4b2a20" stroke-width="5.500" stroke-linejoin="round" stroke-linecap="round">
  <path d="M74 150C70 176 74 190 84 190H116C126 190 130 176 126 150Z" fill="#3358d4"/><path d="M74 160C62 162 58 170 62 178M126 160C138 162 142 170 138 178" fill="none" stroke-width="16"/><path d="M74 160C62 162 58 170 62 178M126 160C138 162 142 170 138 178" fill="none" stroke="#fff" stroke-width="6.500"/>
  <path d="M38 84C32 56 36 34 44 30C58 32 76 46 84 56Z" fill="#fff"/><path d="M162 84C168 56 164 34 156 30C142 32 124 46 116 56Z" fill="#ff9f45"/>
  <path d="M24 106C24 66 56 46 100 46S176 66 176 106C176 144 146 160 100 160S24 144 24 106Z" fill="#fff"/></g>
  <clipPath id="skull"><path d="M26 106C26 68 58 48 100 48S174 68 174 106C174 142 144 158 100 158S26 142 26 106Z"/></clipPath><path d="M112 40C116 74 136 92 180 96V40Z" fill="#ff9f45" clip-path="url(#skull)"/>
  <g fill="#4b2a20"><ellipse cx="62" cy="112" rx="8" ry="12"/><ellipse cx="138" cy="112" rx="8" ry="12"/></g><g fill="#fff"><circle cx="60" cy="107" r="3.400"/><circle cx="136" cy="107" r="3.400"/></g>
  <g fill="#ff9d93"><ellipse cx="44" cy="130" rx="12" ry="7"/><ellipse cx="156" cy="130" rx="12" ry="7"/></g><path d="M84 122Q92 132 100 122Q108 132 116 122" stroke="#4b2a20" stroke-width="5" fill="none" stroke-linecap="round" stroke-linejoin="round"/>`

const cloud = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="none" stroke="#f7cf7a" stroke-width="3" stroke-linecap="round"><path d="M-34 10H30C42 10 42-6 30-6C30-18 12-20 8-10C2-22-16-20-16-8C-28-12-36-2-34 10Z" fill="#a81f17"/><path d="M-14 4C-14-6 0-6 0 2M12 4C12-4 24-4 24 2"/></g>`
const mane = Array.from({ length: 22 }, (_, index) => {
  const angle = (index / 22) * 6.283
  return `<circle cx="${(100 + Math.cos(angle) * 68).toFixed(1)}" cy="${(108 + Math.sin(angle) * 57).toFixed(1)}" r="13" fill="${index % 2 ? '#f7cf7a' : '#1f8f86'}"/>`
}).join('')
const guochao = `
  <rect width="200" height="200" fill="#c92f22"/><circle cx="100" cy="98" r="88" fill="#e8503a"/><g stroke="#f7cf7a" stroke-width="1.600" fill="none" opacity=".65"><circle cx="100" cy="98" r="88"/><circle cx="100" cy="98" r="82"/></g>
  ${cloud(28, 30, 0.75)}${cloud(176, 46, 0.65)}<path d="M52 214C54 176 74 156 100 156S146 176 148 214Z" fill="#1b4f8f" stroke="#f7cf7a" stroke-width="2.600"/><path d="M66 182Q100 204 134 182L142 206Q100 224 58 206Z" fill="#f7cf7a"/><path d="M72 192Q100 206 128 192" stroke="#c92f22" stroke-width="4" fill="none" stroke-dasharray="1 9" stroke-linecap="round"/>
  <g stroke="#8d1a12" stroke-width="1.800">${mane}</g>
  <g stroke="#8d1a12" stroke-width="2.600" stroke-linejoin="round"><path d="M52 90C46 62 48 40 56 34C68 36 82 52 90 66Z" fill="#fffaf0"/><path d="M148 90C154 62 152 40 144 34C132 36 118 52 110 66Z" fill="#fffaf0"/><path d="M58 76C56 60 57 52 60 48C67 51 74 60 78 67ZM142 76C144 60 143 52 140 48C133 51 126 60 122 67Z" fill="#e8503a" stroke="none"/><path d="${skull}" fill="#fffaf0"/></g>
  <path d="M100 66C108 74 110 82 100 94C90 82 92 74 100 66Z" fill="#e8503a"/><path d="M100 74C104 79 104 83 100 88C96 83 96 79 100 74Z" fill="#f7cf7a"/><g fill="none" stroke="#1b4f8f" stroke-width="3" stroke-linecap="round"><path d="M58 92Q70 82 84 90M142 92Q130 82 116 90"/></g><g fill="#e8503a"><circle cx="100" cy="34" r="9"/><circle cx="97" cy="31" r="3" fill="#ff9a80"/></g><path d="M100 43V62" stroke="#f7cf7a" stroke-width="3"/>
  <g fill="#2a1410"><ellipse cx="73" cy="113" rx="8.500" ry="10"/><ellipse cx="127" cy="113" rx="8.500" ry="10"/></g><path d="M61 109Q70 99 85 108M139 109Q130 99 115 108" stroke="#2a1410" stroke-width="3" fill="none" stroke-linecap="round"/><g fill="#fff"><circle cx="70.500" cy="109.500" r="3.200"/><circle cx="124.500" cy="109.500" r="3.200"/></g><path d="M56 108L48 102M144 108L152 102" stroke="#e8503a" stroke-width="4" stroke-linecap="round"/>
  <g fill="none" stroke="#e8503a" stroke-width="2.600"><path d="M52 132a7 7 0 1 1 7 7M148 132a7 7 0 1 0-7 7" stroke-linecap="round"/></g><path d="M94 124Q100 120 106 124Q105 130 100 131T94 124Z" fill="#c92f22"/><path d="M93 137Q100 141 107 137Q107 149 100 149T93 137Z" fill="#8d1a12"/><path d="M100 131V134Q94 141 86 136M100 134Q106 141 114 136" stroke="#2a1410" stroke-width="2.800" fill="none" stroke-linecap="round"/>`

const clay = `
  <radialGradient id="studio" cx=".5" cy=".35" r=".8"><stop stop-color="#e9f7f3"/><stop offset="1" stop-color="#a5d8cd"/></radialGradient><radialGradient id="white" cx=".34" cy=".22" r=".95"><stop stop-color="#fff"/><stop offset=".5" stop-color="#f7f0ea"/><stop offset=".85" stop-color="#d3bfb2"/><stop offset="1" stop-color="#bba394"/></radialGradient>
  <radialGradient id="orange" cx=".3" cy=".2" r="1"><stop stop-color="#ffc078"/><stop offset=".55" stop-color="#f08f32"/><stop offset="1" stop-color="#b85d12"/></radialGradient><radialGradient id="blue" cx=".35" cy=".1" r="1"><stop stop-color="#7e9aff"/><stop offset=".5" stop-color="#3c5fe0"/><stop offset="1" stop-color="#1d338f"/></radialGradient>
  <radialGradient id="bead" cx=".35" cy=".3" r=".8"><stop stop-color="#7a5a50"/><stop offset=".35" stop-color="#2a1a16"/><stop offset="1" stop-color="#0c0605"/></radialGradient><radialGradient id="pink" cx=".35" cy=".25" r=".9"><stop stop-color="#ffc3b6"/><stop offset="1" stop-color="#d9604f"/></radialGradient>
  <filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="4"/></filter>
  <rect width="200" height="200" fill="url(#studio)"/><ellipse cx="112" cy="196" rx="76" ry="12" fill="#2d6d61" opacity=".4" filter="url(#soft)"/>
  <path d="M60 214C58 174 74 152 100 152S142 174 140 214Z" fill="url(#white)"/><path d="M72 174Q100 186 128 174Q138 190 138 214H62Q62 190 72 174Z" fill="url(#blue)"/>
  <path d="M48 96C42 66 46 42 54 37C66 37 82 54 90 70Z" fill="url(#white)"/><path d="M152 96C158 66 154 42 146 37C134 37 118 54 110 70Z" fill="url(#orange)"/><path d="M57 82C54 66 56 56 59 53C66 55 73 63 77 70Z" fill="url(#pink)"/><path d="M143 82C146 66 144 56 141 53C134 55 127 63 123 70Z" fill="url(#pink)"/>
  <ellipse cx="100" cy="158" rx="26" ry="8" fill="#3a2016" opacity=".35" filter="url(#soft)"/><path d="${skull}" fill="url(#white)"/><clipPath id="skull"><path d="${skull}"/></clipPath><path d="M114 50C116 84 136 102 170 106V50Z" fill="url(#orange)" clip-path="url(#skull)"/>
  <ellipse cx="76" cy="78" rx="22" ry="9" fill="#fff" opacity=".85" transform="rotate(-22 76 78)" filter="url(#soft)"/><g fill="#ff8f7a" opacity=".5" filter="url(#soft)"><ellipse cx="58" cy="132" rx="11" ry="7"/><ellipse cx="142" cy="132" rx="11" ry="7"/></g>
  <g fill="url(#bead)"><ellipse cx="73" cy="114" rx="8.500" ry="10.500"/><ellipse cx="127" cy="114" rx="8.500" ry="10.500"/></g><g fill="#fff"><ellipse cx="70" cy="109.500" rx="3" ry="3.800"/><ellipse cx="124" cy="109.500" rx="3" ry="3.800"/></g>
  <ellipse cx="91" cy="134" rx="13" ry="10" fill="url(#white)"/><ellipse cx="109" cy="134" rx="13" ry="10" fill="url(#white)"/><path d="M94 143Q100 150 106 143" stroke="#8a3d33" stroke-width="4" fill="none" stroke-linecap="round"/><ellipse cx="100" cy="126" rx="7.500" ry="5.500" fill="url(#pink)"/><ellipse cx="97.500" cy="124" rx="2.600" ry="1.500" fill="#fff" opacity=".9"/>`

const styles = { cartoon, anime, realistic, chibi, guochao, '3d': clay } as const
export type CharacterStyle = keyof typeof styles

export const isCharacterStyle = (text: string): text is CharacterStyle => Object.hasOwn(styles, text)

export async function drawCharacterStyle(style: CharacterStyle): Promise<Buffer> {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="600" viewBox="0 0 200 200">${styles[style]}</svg>`
  return sharp(Buffer.from(drawing)).png().toBuffer()
}
