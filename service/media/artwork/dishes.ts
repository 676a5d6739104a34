/** Dishes as they stand on the table, seen from above, each on a square of 200 by 200. */

/** The same numbers between 0 and 1 every time, so that a dish always looks the same. */
function dice(seed: number): () => number {
  let state = seed * 2654435761
  return () => {
    state = Math.imul(state ^ (state >>> 15), 1 | state) ^ 0x9e3779b9
    return ((state ^ (state >>> 13)) >>> 0) / 4294967296
  }
}

type Draw = (roll: () => number) => string
const list = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/** The same thing in several places, each with its own turn. */
const at =
  (
    draw: (roll: () => number) => string,
    ...places: readonly (readonly [x: number, y: number, turn?: number])[]
  ): Draw =>
  (roll) =>
    places
      .map(
        ([x, y, turn = 0]) =>
          `<g transform="translate(${x} ${y}) rotate(${turn})"><ellipse cx="1.500" cy="4" rx="14" ry="9" fill="#2c1204" opacity=".32"/>${draw(roll)}</g>`,
      )
      .join('')

/** Many small things, everywhere within a distance from the middle. */
const strewn =
  (count: number, reach: number, draw: (roll: () => number) => string): Draw =>
  (roll) =>
    list(count, () => {
      const [angle, distance, turn] = [roll() * 6.283, Math.sqrt(roll()) * reach, roll() * 360]
      const [x, y] = [100 + Math.cos(angle) * distance, 100 + Math.sin(angle) * distance]
      return `<g transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${turn.toFixed()})">${draw(roll)}</g>`
    })

const scallion = () =>
  `<circle r="2.600" fill="none" stroke="#5ea83f" stroke-width="1.900"/><circle r="1.400" fill="#d9efb4"/>`
const sesame = () => `<ellipse rx="1.800" ry="1" fill="#fff3cf"/>`
const peanut = () =>
  `<ellipse rx="3.400" ry="2.300" fill="#e2b06a"/><ellipse cx="-.6" cy="-.7" rx="1.600" ry=".8" fill="#f6d8a4"/>`
const pea = () => `<circle r="2.500" fill="#6eae3e"/><circle cx="-.7" cy="-.8" r=".9" fill="#b6dd8a"/>`
const ham = () => `<rect x="-2.400" y="-2.400" width="4.800" height="4.800" rx="1" fill="#e0705c"/>`
const eggBit = () => `<path d="M-4 0q1-4 4-3 4-1 4 2 0 4-4 3-4 1-4-2z" fill="#ffd047"/>`
const oil = (roll: () => number) =>
  `<circle r="${(1.5 + roll() * 4).toFixed(1)}" fill="#e8401c" opacity=".45"/><circle cx="-.8" cy="-.8" r=".8" fill="#ffd9a8" opacity=".8"/>`
const slice = () => `
  <ellipse rx="21" ry="12.500" fill="#7d3a20"/><ellipse cy="-1.500" rx="21" ry="12.500" fill="#a85a37"/>
  <path d="M-17-3q9-6 17-2t17-1M-15 3q8-4 15 0t14-1" stroke="#e0a681" stroke-width="1.800" fill="none" stroke-linecap="round"/><path d="M-12-9q12-4 24 0" stroke="#fff" stroke-width="1.500" opacity=".35" fill="none"/>`
const chunk = () => `
  <path d="M-13-6q2-7 12-6 12-1 14 6 2 9-4 13-9 5-18 1-7-5-4-14z" fill="#6e3216"/><path d="M-12-8q3-5 11-4 11-1 13 4 0 6-5 8-9 3-15 0-6-3-4-8z" fill="#9c5026"/>
  <path d="M-7-8q7-3 13 0M-6-3q6 2 12-1" stroke="#d89161" stroke-width="1.800" fill="none" stroke-linecap="round"/>`
const egg = () => `
  <ellipse rx="16" ry="20" fill="#efe4cf"/><ellipse cy="-1" rx="15" ry="19" fill="#fffdf6"/><circle cy="2" r="9.500" fill="#f08c1c"/><circle cy="1.500" r="8" fill="#ffae36"/><ellipse cx="-2.500" cy="-1.500" rx="3" ry="2" fill="#ffe0a3"/>`
const choy = () => `
  <path d="M-26 2q12-8 28-5l-2 10q-16 4-26-5z" fill="#eef3cf"/><path d="M-24 2q12-3 26-1" stroke="#cfdc9c" stroke-width="1.500" fill="none"/>
  <path d="M-4-6q14-12 28-4 8 6 2 14-12 10-30 4-4-6 0-14z" fill="#3f8a35"/><path d="M-2-2q14-8 24-2 4 4-2 7-12 4-22 1z" fill="#5da94a"/><path d="M-4 2q14-2 26-1" stroke="#cfe6a2" stroke-width="1.500" fill="none"/>`
const ball = () =>
  `<circle r="11" fill="#d8c7a5"/><circle cx="-.5" cy="-1" r="10.500" fill="#fbf2de"/><ellipse cx="-4" cy="-5" rx="3.500" ry="2.200" fill="#fff"/>`
const curryBall = () =>
  `<circle r="11.500" fill="#b66a10"/><circle cx="-.5" cy="-1" r="11" fill="#eda02c"/><ellipse cx="-4" cy="-5" rx="3.500" ry="2.200" fill="#ffe0a0"/>`
const carrot = () =>
  `<circle r="8" fill="#d95f14"/><circle cy="-1" r="7.600" fill="#f58a2e"/><circle cy="-1" r="3" fill="#ffb56b"/>`
const corn = () =>
  `<circle r="11" fill="#e0a51e"/>${list(10, (index) => `<circle cx="${(8 * Math.cos(index * 0.628)).toFixed(1)}" cy="${(8 * Math.sin(index * 0.628) - 1).toFixed(1)}" r="2.800" fill="#ffd75a"/>`)}<circle cy="-1" r="4.600" fill="#f7eaba"/>`
const mushroom = () =>
  `<ellipse rx="13" ry="11" fill="#4d2c18"/><ellipse cy="-1.500" rx="12.500" ry="10" fill="#7a4a2b"/><path d="M-7-2L7-2M0-8L0 5" stroke="#d9b48d" stroke-width="2.400" stroke-linecap="round"/>`
const sausage = () =>
  `<ellipse rx="12" ry="7.500" cy="1.500" fill="#7c1b17"/><ellipse rx="12" ry="7.500" fill="#c13a30"/><g fill="#ffd6cb"><circle cx="-5" cy="-1" r="1.600"/><circle cx="1" cy="2" r="1.500"/><circle cx="5" cy="-2" r="1.700"/><circle cx="-1" cy="-4" r="1.100"/></g>`
const shrimp = () => `
  <path d="M-14 4q-4-16 12-18 16 0 17 14-2 6-8 5 0-8-8-9-6 1-5 8-3 5-8 0z" fill="#e2693f"/><path d="M-12 2q-2-13 10-14 13 0 15 11" stroke="#ffb793" stroke-width="3.500" fill="none" stroke-linecap="round"/>
  <path d="M-8-9l3 4M0-13l0 5M8-9l-3 4" stroke="#fff" stroke-width="1.500" opacity=".7"/><path d="M9 3l8 6-9 1z" fill="#c94a26"/>`
const clam = () =>
  `<path d="M-14 4q2-16 14-16t14 16q-14 8-28 0z" fill="#8d7a6a"/><path d="M-11 3q2-12 11-12t11 12q-11 6-22 0z" fill="#f3e6d2"/><ellipse cy="1" rx="7" ry="4.500" fill="#e9a860"/>`
const wonton = () => `
  <path d="M-20 4q-1-14 8-14 3-10 12-7 9-5 13 6 12 0 9 13-5 13-21 13T-20 4z" fill="#e7cfa0"/><path d="M-19 2q0-12 8-12 3-9 11-6 9-5 12 5 11 0 8 12-5 11-19 11T-19 2z" fill="#fff4dc"/>
  <ellipse cx="1" cy="3" rx="10" ry="7" fill="#f4b79b" opacity=".85"/><path d="M-13-4q5-6 11-2M3-10q7-1 9 6M-8 9q8 4 16 0" stroke="#e3c692" stroke-width="1.600" fill="none" stroke-linecap="round"/>`
const dumpling = () => `
  <circle r="25" cy="2" fill="#d8c39c"/><circle r="24.500" fill="#fffaf0"/><g stroke="#e0cfb2" stroke-width="2" fill="none" stroke-linecap="round">${list(14, (index) => `<path transform="rotate(${index * 25.7})" d="M0-5q5-8 1-18"/>`)}</g><circle r="5" fill="#ecd9b6"/><ellipse cx="-9" cy="-12" rx="6" ry="3" fill="#fff" transform="rotate(-35 -9 -12)"/>`
const cucumber = () =>
  `<path d="M-13 0L13 0" stroke="#3e8a3a" stroke-width="4" stroke-linecap="round"/><path d="M-12-.6L12-.6" stroke="#d3ecae" stroke-width="2.200" stroke-linecap="round"/>`
const potato = () =>
  `<path d="M-12-4q4-9 14-7 11 2 10 10-3 9-13 8-12-2-11-11z" fill="#e9b54a"/><path d="M-8-6q6-4 12-1" stroke="#ffe3a0" stroke-width="2" fill="none" stroke-linecap="round"/>`
const friedScallion = (roll: () => number) =>
  `<path d="M-12 0q6-${(3 + roll() * 6).toFixed()} 12 0t12 0" stroke="${roll() > 0.4 ? '#5d7a22' : '#8f5a1c'}" stroke-width="2.600" fill="none" stroke-linecap="round"/>`

/** A heap of small crumbs in the middle. */
const mince =
  (x: number, y: number, reach: number, colours: readonly [string, string]): Draw =>
  (roll) =>
    `<ellipse cx="${x}" cy="${y + 3}" rx="${reach}" ry="${reach * 0.82}" fill="#3a1608" opacity=".55"/>` +
    list(reach * 4, (index) => {
      const [angle, distance] = [roll() * 6.283, Math.sqrt(roll()) * reach]
      const [cx, cy] = [x + Math.cos(angle) * distance, y + Math.sin(angle) * distance * 0.82]
      return `<circle cx="${cx.toFixed(1)}" cy="${cy.toFixed(1)}" r="${(1.8 + roll() * 2.2).toFixed(1)}" fill="${colours[index % 2]}"/>`
    })

/** Long strands that turn around the bowl, the lighter ones on top. */
const noodles =
  (shades: readonly [string, string, string], width = 4.4): Draw =>
  (roll) =>
    list(54, (index) => {
      const [x, y] = [100 + (roll() - 0.5) * 44, 102 + (roll() - 0.5) * 44]
      const radius = 14 + roll() * 48
      const [from, length] = [roll() * 6.283, 1.6 + roll() * 2.4]
      const point = (angle: number) =>
        `${(x + Math.cos(angle) * radius).toFixed(1)} ${(y + Math.sin(angle) * radius * 0.9).toFixed(1)}`
      const shade = shades[Math.min(2, Math.floor(index / 18))] ?? shades[0]
      return `<path d="M${point(from)}A${radius} ${radius * 0.9} 0 ${length > 3.14 ? 1 : 0} 1 ${point(from + length)}" fill="none" stroke="${shade}" stroke-width="${width}" stroke-linecap="round"/>`
    })
const wheat = noodles(['#b97f36', '#e3b25f', '#f8d894'])
const eggNoodles = noodles(['#bf8420', '#e9b440', '#fbd976'], 2.8)
const riceNoodles = noodles(['#d9ccb2', '#f1e8d4', '#fffaf0'], 5.6)
const sauced = noodles(['#8a5420', '#c08038', '#e3ad63'])

const rice =
  (fill: string, grain: string, reach = 72): Draw =>
  (roll) =>
    `<circle cx="100" cy="100" r="${reach}" fill="${fill}"/>${strewn(420, reach - 3, () => `<ellipse rx="3.100" ry="1.400" fill="${roll() > 0.5 ? grain : '#fffdf6'}"/>`)(roll)}`

interface Dish {
  vessel: keyof typeof vessels
  surface: 'wood' | 'slate' | 'marble' | 'linen'
  /** The ground in the vessel: a broth, a sauce or the plate itself. */
  ground: readonly [string, string]
  layers: readonly Draw[]
}

/** Rings from the outside in; what is in the dish has a radius of 76. */
const vessels = {
  cream: ['#cdb99a', '#fff8ea', '#e9dcc3'],
  white: ['#c6cad3', '#ffffff', '#e6e9ef'],
  blue: ['#1c3f78', '#3567b0', '#f4f7fc'],
  black: ['#0e1014', '#343841', '#1f2229'],
  clay: ['#4a2a1b', '#8b5638', '#5d3624'],
  steamer: ['#8c5a24', '#d7a25a', '#b47d38'],
} as const

export const dishes = {
  beefNoodles: {
    vessel: 'cream',
    surface: 'wood',
    ground: ['#9a4a17', '#5f270a'],
    layers: [
      wheat,
      at(choy, [58, 128, -30], [70, 146, -14]),
      at(slice, [82, 66, -24], [106, 62, -4], [128, 74, 22]),
      at(egg, [138, 118, 24]),
      strewn(26, 62, scallion),
    ],
  },
  wontonNoodles: {
    vessel: 'blue',
    surface: 'marble',
    ground: ['#edb45a', '#c9822a'],
    layers: [
      eggNoodles,
      at(choy, [62, 70, 28], [74, 54, 40]),
      at(wonton, [126, 76, 10], [136, 112, 60], [102, 134, -12], [92, 96, -30]),
      strewn(18, 60, scallion),
    ],
  },
  brisketNoodles: {
    vessel: 'white',
    surface: 'slate',
    ground: ['#b46a28', '#7a3d12'],
    layers: [
      eggNoodles,
      at(choy, [132, 134, 200], [146, 118, 214]),
      at(chunk, [76, 76, -10], [104, 66, 20], [88, 100, 40], [118, 94, -20]),
      at(carrot, [60, 112], [132, 70]),
      strewn(20, 60, scallion),
    ],
  },
  danDanNoodles: {
    vessel: 'black',
    surface: 'wood',
    ground: ['#d0451a', '#8f1f0b'],
    layers: [
      wheat,
      strewn(34, 70, oil),
      mince(98, 92, 32, ['#7a3a1a', '#a65a2c']),
      at(choy, [134, 136, 220], [62, 138, -40]),
      strewn(24, 58, peanut),
      strewn(26, 60, scallion),
    ],
  },
  porkSauceNoodles: {
    vessel: 'white',
    surface: 'linen',
    ground: ['#f3e7cf', '#dfcba5'],
    layers: [
      wheat,
      mince(102, 96, 36, ['#3d1a0b', '#6b3015']),
      at(cucumber, [56, 126, 40], [62, 134, 34], [68, 142, 44], [50, 118, 36]),
      strewn(30, 40, sesame),
    ],
  },
  scallionNoodles: {
    vessel: 'black',
    surface: 'marble',
    ground: ['#7d4a1c', '#4f2a0c'],
    layers: [sauced, strewn(34, 44, friedScallion), strewn(40, 60, sesame)],
  },
  vegetableNoodles: {
    vessel: 'cream',
    surface: 'linen',
    ground: ['#ecd38a', '#c9a24c'],
    layers: [
      wheat,
      at(choy, [64, 76, 20], [74, 60, 36], [136, 132, 210], [122, 146, 196]),
      at(mushroom, [126, 72, 20], [106, 94, -30], [146, 96, 50]),
      at(carrot, [72, 116], [92, 132], [112, 122]),
      at(corn, [58, 100], [110, 62]),
    ],
  },
  fishBallNoodles: {
    vessel: 'blue',
    surface: 'wood',
    ground: ['#f0dfb0', '#cfb274'],
    layers: [
      riceNoodles,
      at(choy, [128, 138, 206]),
      at(ball, [76, 76], [100, 68], [124, 78], [88, 98], [114, 102], [66, 104]),
      strewn(30, 62, scallion),
    ],
  },
  seafoodNoodles: {
    vessel: 'white',
    surface: 'slate',
    ground: ['#e5853c', '#b04d14'],
    layers: [
      wheat,
      at(clam, [64, 112, -20], [84, 136, 20], [140, 126, 40]),
      at(shrimp, [80, 70, -10], [116, 66, 30], [136, 92, 80], [104, 104, 160]),
      strewn(26, 60, scallion),
    ],
  },
  clayPotRice: {
    vessel: 'clay',
    surface: 'slate',
    ground: ['#fff7e4', '#e8d7b2'],
    layers: [
      rice('#f3e6cb', '#e6d5b2'),
      at(choy, [66, 132, -24], [84, 146, -8], [54, 116, -40]),
      at(
        sausage,
        [72, 66, -30],
        [94, 58, -24],
        [116, 62, -20],
        [84, 84, -30],
        [108, 82, -26],
        [132, 80, -16],
        [122, 102, -24],
      ),
      at(egg, [136, 128, 10]),
      strewn(14, 60, scallion),
    ],
  },
  porkRice: {
    vessel: 'blue',
    surface: 'linen',
    ground: ['#fff7e4', '#e8d7b2'],
    layers: [
      rice('#f5ead3', '#e6d8bb'),
      mince(88, 84, 40, ['#5a2610', '#8f4a20']),
      at(egg, [134, 116, 30]),
      at(choy, [76, 142, -10], [96, 150, 4]),
      strewn(18, 50, scallion),
    ],
  },
  curryRice: {
    vessel: 'white',
    surface: 'wood',
    ground: ['#d98a1e', '#a85c0c'],
    layers: [
      (roll) => `<g transform="translate(-30 -14) scale(.86)">${rice('#fffaf0', '#efe6d2', 62)(roll)}</g>`,
      (roll) =>
        `<path d="M86 24q60-6 92 50 12 66-50 102-60 12-90-34 40 6 52-30 18-40-4-88z" fill="#c9781a"/><path d="M104 34q46 4 62 48-2 52-48 76" stroke="#f0b04c" stroke-width="5" fill="none" opacity=".5"/>${strewn(10, 20, oil)(roll)}`,
      at(chunk, [128, 70, 10], [146, 100, 40], [118, 128, -10]),
      at(potato, [112, 98, 10], [142, 130, 60]),
      at(carrot, [134, 50], [100, 148], [156, 78]),
    ],
  },
  friedRice: {
    vessel: 'black',
    surface: 'marble',
    ground: ['#f6dc94', '#dcb455'],
    layers: [
      rice('#efcf7c', '#f9e3a6'),
      strewn(34, 66, pea),
      strewn(34, 66, ham),
      strewn(34, 66, eggBit),
      at(shrimp, [84, 76, -20], [118, 86, 60], [96, 118, 170]),
      strewn(24, 64, scallion),
    ],
  },
  soupDumplings: {
    vessel: 'steamer',
    surface: 'slate',
    ground: ['#f5e3b8', '#e0c489'],
    layers: [
      () =>
        `<g stroke="#cfae6c" stroke-width="2">${list(9, (index) => `<path d="M${28 + index * 18} 24V176"/>`)}</g>`,
      at(dumpling, [72, 74], [130, 70, 40], [74, 130, 70], [130, 128, 20]),
    ],
  },
  wontons: {
    vessel: 'white',
    surface: 'wood',
    ground: ['#f4dc9c', '#d3a54d'],
    layers: [
      at(wonton, [74, 72, -10], [120, 66, 16], [58, 110, 40], [102, 102, -30], [142, 104, 70], [94, 140, 6]),
      at(choy, [134, 142, 210]),
      strewn(34, 66, scallion),
    ],
  },
  curryFishBalls: {
    vessel: 'blue',
    surface: 'slate',
    ground: ['#e39a22', '#ad620c'],
    layers: [
      strewn(26, 66, oil),
      at(
        curryBall,
        [70, 62],
        [98, 54],
        [128, 64],
        [56, 90],
        [84, 84],
        [112, 86],
        [142, 92],
        [68, 118],
        [98, 114],
        [128, 120],
        [84, 144],
        [112, 146],
      ),
      strewn(26, 60, sesame),
    ],
  },
  greens: {
    vessel: 'white',
    surface: 'linen',
    ground: ['#ffffff', '#e9ecf2'],
    layers: [
      () =>
        `<path d="M40 92q10-44 60-40t62 44q-4 50-58 50t-64-54z" fill="#8a4a17"/><path d="M50 92q8-34 50-30t52 34q-6 38-48 38t-54-42z" fill="#b3682a"/>`,
      at(
        choy,
        [70, 66, 8],
        [118, 62, -4],
        [66, 82, -6],
        [126, 80, 6],
        [76, 98, 4],
        [120, 98, -8],
        [68, 116, -2],
        [124, 116, 8],
        [84, 132, 6],
        [118, 132, -4],
      ),
      strewn(46, 50, sesame),
    ],
  },
  houseSoup: {
    vessel: 'cream',
    surface: 'wood',
    ground: ['#f2d793', '#cf9f49'],
    layers: [
      at(corn, [74, 76], [126, 120], [92, 136]),
      at(carrot, [112, 74], [66, 108], [138, 92], [104, 104]),
      at(chunk, [90, 98, 20], [122, 138, -20]),
      strewn(22, 64, scallion),
    ],
  },
} as const satisfies Record<string, Dish>

export type DishName = keyof typeof dishes

const surfaces = {
  wood: { fill: '#a8703f', grain: '0.008 0.16', dark: 0.5 },
  slate: { fill: '#4a4f58', grain: '0.05 0.05', dark: 0.4 },
  marble: { fill: '#efebe4', grain: '0.012 0.02', dark: 0.2 },
  linen: { fill: '#d6ddd2', grain: '0.5 0.5', dark: 0.22 },
} as const

/** The dish on its table, with the light from the upper left. */
export function dishPhoto(name: DishName): string {
  const { vessel, surface, ground, layers }: Dish = dishes[name]
  const [edge, rim, wall] = vessels[vessel]
  const { fill, grain, dark } = surfaces[surface]
  const roll = dice([...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 65521)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900" viewBox="-6 -6 212 212">
    <defs>
      <filter id="grain" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="${grain}" numOctaves="4" seed="${name.length}"/><feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 ${dark} 0 0 0 ${-dark * 0.3}"/></filter>
      <filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="6"/></filter>
      <radialGradient id="ground" cx=".42" cy=".38" r=".7"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></radialGradient>
      <linearGradient id="rim" x2="1" y2="1"><stop stop-color="${rim}"/><stop offset="1" stop-color="${edge}"/></linearGradient>
      <radialGradient id="light" cx=".3" cy=".22" r=".95"><stop stop-color="#fff" stop-opacity=".26"/><stop offset=".45" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-opacity=".3"/></radialGradient>
      <clipPath id="inside"><circle cx="100" cy="100" r="76"/></clipPath>
    </defs>
    <rect x="-16" y="-16" width="232" height="232" fill="${fill}"/><rect x="-16" y="-16" width="232" height="232" filter="url(#grain)"/>
    ${surface === 'wood' ? '<path d="M-16 42h232M-16 102h232M-16 164h232" stroke="#4d2c12" stroke-width="1.200" opacity=".6"/>' : ''}
    <ellipse cx="108" cy="113" rx="94" ry="92" opacity=".5" filter="url(#soft)"/>
    ${vessel === 'clay' ? '<rect x="-8" y="84" width="30" height="32" rx="11" fill="#5d3624"/><rect x="178" y="84" width="30" height="32" rx="11" fill="#4a2a1b"/>' : ''}
    <circle cx="100" cy="100" r="90" fill="url(#rim)"/><circle cx="100" cy="100" r="84" fill="${wall}"/><circle cx="100" cy="100" r="89" fill="none" stroke="#fff" stroke-width="1.400" opacity=".4"/>
    <circle cx="100" cy="100" r="76" fill="url(#ground)"/>
    <g clip-path="url(#inside)">${layers.map((layer) => layer(roll)).join('')}<circle cx="100" cy="100" r="79" fill="none" stroke="#000" stroke-width="9" opacity=".18"/></g>
    <rect x="-16" y="-16" width="232" height="232" fill="url(#light)"/></svg>`
}
