import { showcasePictures, type ShowcasePicture } from './showcasePictures'

/** What stands behind a thing: the wall from light to dark, and the table. */
const rooms = {
  mint: ['#d9f2ea', '#9ed6c8', '#c98f5c'],
  sky: ['#e6eeff', '#b3c9f5', '#d9b48a'],
  sand: ['#fbf0da', '#ecd3a4', '#a8703f'],
  rose: ['#ffe9e2', '#f6bfae', '#b98058'],
  night: ['#3c4a63', '#1d2536', '#6b4630'],
  sage: ['#e4ecd9', '#b6c9a0', '#8f5f3b'],
} as const

export type RoomName = keyof typeof rooms
export const ROOMS = Object.keys(rooms) as RoomName[]

/** Where a thing ends on its square of 200, unless it stands near the lower edge. */
const FEET: Partial<Record<ShowcasePicture, number>> = { sneaker: 160, sushi: 172, burger: 180, dates: 179 }

/** A thing on a table in the shop, with shelves out of focus behind it. */
export function goodsPhoto(picture: ShowcasePicture, room: RoomName): string {
  const [light, dark, table] = rooms[room]
  const lift = 190 - (FEET[picture] ?? 190)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900" viewBox="0 0 300 300">
    <defs>
      <linearGradient id="wall" x2=".6" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
      <filter id="far" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>
      <filter id="soft" x="-40%" y="-80%" width="180%" height="260%"><feGaussianBlur stdDeviation="5"/></filter>
      <filter id="grain" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency=".006 .12" numOctaves="4" seed="4"/><feColorMatrix values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 .45 0 0 0 -.13"/></filter>
      <linearGradient id="depth" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".22"/><stop offset=".3" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-opacity=".2"/></linearGradient>
      <radialGradient id="lamp" cx=".26" cy=".12" r=".8"><stop stop-color="#fff" stop-opacity=".6"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
    </defs>
    <rect width="300" height="300" fill="url(#wall)"/>
    <g filter="url(#far)" opacity=".5"><rect x="176" y="86" width="140" height="7" fill="${table}"/><rect x="190" y="52" width="20" height="34" rx="4" fill="#e8836f"/><rect x="216" y="42" width="15" height="44" rx="4" fill="#f5c35a"/><rect x="238" y="58" width="28" height="28" rx="5" fill="#5a86d8"/><circle cx="284" cy="70" r="16" fill="#62a878"/></g>
    <rect width="300" height="300" fill="url(#lamp)"/>
    <rect y="214" width="300" height="86" fill="${table}"/><rect y="214" width="300" height="86" filter="url(#grain)"/><rect y="214" width="300" height="86" fill="url(#depth)"/><path d="M0 214.500h300" stroke="#fff" opacity=".4"/>
    <ellipse cx="162" cy="254" rx="84" ry="10" opacity=".42" filter="url(#soft)"/>
    <svg x="46" y="${46 + lift}" width="212" height="212" viewBox="0 0 200 200" overflow="visible">${showcasePictures[picture]}</svg></svg>`
}
