/** Places for a product to stand in: a wall, something out of focus, and a table in front of it. */
interface Place {
  /**
   * Gradient from the upper left corner towards the lower edge, the light colour first.
   */
  wall: readonly [light: string, dark: string]
  table: string
  /**
   * SVG markup without a root, in the 300 by 400 units of the scene. It is blurred as one group,
   * and the table covers whatever lies below y 276, as the lower ends of the arches do.
   */
  far: string
}

/**
 * Calls draw with 0 up to count - 1 and joins the results without a separator, since they are
 * pieces of markup.
 */
const spread = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/**
 * Scattered shapes get their positions from the index by multiplication and remainder, not from
 * chance, so a place looks the same on each call. Market light 5, for example, has cx 335 % 300 =
 * 35, cy 30 + 205 % 170 = 65, radius 9 + 35 % 15 = 14 and the second colour. The satisfies clause
 * checks each entry against Place but keeps the exact keys, from which PlaceName is made.
 */
const places = {
  window: {
    wall: ['#fdf3df', '#eacb98'],
    table: '#b9814f',
    far: `<g fill="#cfe7f5">${spread(2, (row) => spread(3, (column) => `<rect x="${42 + column * 74}" y="${36 + row * 96}" width="66" height="88" rx="3"/>`))}</g><g fill="#7fae78"><circle cx="70" cy="196" r="26"/><circle cx="104" cy="206" r="18"/><circle cx="226" cy="200" r="30"/></g>`,
  },
  marble: {
    wall: ['#eef2f4', '#c9d5da'],
    table: '#e9e4df',
    far: `<g fill="#b7c8ce">${spread(4, (row) => spread(5, (column) => `<rect x="${4 + column * 60 + (row % 2) * 12}" y="${20 + row * 54}" width="54" height="48" rx="3"/>`))}</g><circle cx="232" cy="70" r="34" fill="#fff4d6"/>`,
  },
  market: {
    wall: ['#3b3f66', '#151a33'],
    table: '#5d3a2a',
    far: spread(
      16,
      (index) =>
        `<circle cx="${(index * 67) % 300}" cy="${30 + ((index * 41) % 170)}" r="${9 + ((index * 7) % 15)}" fill="${['#ffb84d', '#ff7a59', '#ffe08a', '#7cc7ff'][index % 4]}" opacity="${0.4 + (index % 3) * 0.2}"/>`,
    ),
  },
  garden: {
    wall: ['#eef6dd', '#a9c98c'],
    table: '#a9744a',
    far: spread(
      14,
      (index) =>
        `<ellipse cx="${(index * 83) % 310}" cy="${20 + ((index * 47) % 190)}" rx="42" ry="15" fill="${['#5f9a54', '#86b56a', '#3f7a47'][index % 3]}" transform="rotate(${(index * 37) % 180} ${(index * 83) % 310} ${20 + ((index * 47) % 190)})" opacity=".75"/>`,
    ),
  },
  lanterns: {
    wall: ['#d8372e', '#8c1420'],
    table: '#4e1a17',
    far: `<g>${spread(3, (index) => `<path d="M${60 + index * 90} 0v${44 + (index % 2) * 36}" stroke="#f2c14e" stroke-width="3"/><ellipse cx="${60 + index * 90}" cy="${74 + (index % 2) * 36}" rx="32" ry="28" fill="#ff6b4a"/><rect x="${48 + index * 90}" y="${98 + (index % 2) * 36}" width="24" height="7" fill="#f2c14e"/>`)}</g>`,
  },
  arches: {
    wall: ['#f6e3c6', '#d7a86c'],
    table: '#8d5b36',
    far: spread(
      3,
      (index) =>
        `<path d="M${12 + index * 98} 240V110q0-60 40-78 40 18 40 78v130z" fill="#0f6b62" opacity="${index === 1 ? 0.9 : 0.6}"/>`,
    ),
  },
} satisfies Record<string, Place>

/**
 * Follows the keys above, so a new place is a valid name as soon as it has its entry.
 */
export type PlaceName = keyof typeof places
export const isPlace = (name: string): name is PlaceName => name in places

/**
 * Gives the scene as SVG text, not as pixels. The 900 by 1200 size over a 300 by 400 view box
 * makes one unit three pixels, so both sizes must keep the ratio of 3 to 4.
 */
export function scenery(name: PlaceName): string {
  // There is no fallback here: a name without an entry would throw in this destructuring.
  const { wall, table, far } = places[name]
  // The order of the layers matters: wall, blurred distance, lamp light, then the table over them.
  // The grain stretches noise sideways and turns its red channel into black with alpha 0.4 * red -
  // 0.12, so red below 0.3 leaves no streak and red 0.5 gives 0.08. The fixed seed keeps the
  // streaks the same. The ids are fixed too, so two scenes placed in one document would clash.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1200" viewBox="0 0 300 400">
    <defs>
      <linearGradient id="wall" x2=".5" y2="1"><stop stop-color="${wall[0]}"/><stop offset="1" stop-color="${wall[1]}"/></linearGradient>
      <filter id="far" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>
      <filter id="grain" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency=".006 .1" numOctaves="4" seed="7"/><feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 .4 0 0 0 -.12"/></filter>
      <linearGradient id="depth" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".24"/><stop offset=".3" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-opacity=".24"/></linearGradient>
      <radialGradient id="lamp" cx=".5" cy=".3" r=".8"><stop stop-color="#fff" stop-opacity=".34"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
    </defs>
    <rect width="300" height="400" fill="url(#wall)"/><g filter="url(#far)">${far}</g><rect width="300" height="400" fill="url(#lamp)"/>
    <rect y="276" width="300" height="124" fill="${table}"/><rect y="276" width="300" height="124" filter="url(#grain)"/><rect y="276" width="300" height="124" fill="url(#depth)"/><path d="M0 276.500h300" stroke="#fff" opacity=".4"/></svg>`
}
