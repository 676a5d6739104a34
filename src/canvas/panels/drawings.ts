/**
 * Builds small SVG fragments as strings, keyed by the choice they illustrate. They have no svg
 * element of their own, so whoever shows them must supply one. Strokes and fills in currentColor
 * follow the surrounding text colour; the hex colours stay fixed. This path is a capital T centred
 * on x = 12, reused at 0.7 size for the highlight.
 */
const T = 'M6 5h12v4h-4v10h-4V9H6z'
const frame = (x: number, y: number, width: number, height: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="2" fill="none" stroke="currentColor" stroke-width="1.8"/>`
const picture = (x: number, y: number, width: number, height: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="1" fill="currentColor" opacity=".28"/>`
/**
 * Rows start at y = 6 and lie 4 apart; `[4, 13]` as the second becomes `M4 10H13`. A sixth row
 * would fall outside the box.
 */
const lines = (...ends: readonly (readonly [from: number, to: number])[]) =>
  `<g stroke="currentColor" stroke-width="2" stroke-linecap="round">${ends.map(([from, to], at) => `<path d="M${from} ${6 + at * 4}H${to}"/>`).join('')}</g>`
const chosenCard = '<rect x="2.5" y="2.5" width="13" height="13" rx="3" fill="#2b49e6"/>'
/**
 * The cards overlap between 8.5 and 15.5, and SVG paints later elements on top, so the order of
 * joining decides which is in front.
 */
const otherCard =
  '<rect x="8.5" y="8.5" width="13" height="13" rx="3" fill="#e4e7ee" stroke="currentColor" stroke-width="1.6"/>'

/** What a choice does to the ad, in a box of 24 units. */
export const DRAWINGS = {
  outline: `<path d="${T}" fill="#fff" stroke="currentColor" stroke-width="1.8" stroke-linejoin="round"/>`,
  highlight: `<rect y="3" width="24" height="18" rx="9" fill="#ffdf65"/><path d="${T}" fill="#4b5263" transform="translate(3.6 3.6) scale(.7)"/>`,
  alignLeft: lines([4, 20], [4, 13], [4, 17], [4, 11]),
  alignCenter: lines([4, 20], [7.5, 16.5], [5.5, 18.5], [8.5, 15.5]),
  alignRight: lines([4, 20], [11, 20], [7, 20], [13, 20]),
  front: otherCard + chosenCard,
  back: chosenCard + otherCard,
  pictureCover: picture(0.5, 6, 23, 12) + frame(5, 5, 14, 14),
  pictureContain: picture(5, 8.5, 14, 7) + frame(5, 5, 14, 14),
  pageCover: `${picture(0.5, 3, 23, 18)}<circle cx="12" cy="12" r="3.4" fill="currentColor"/>${frame(6.5, 3, 11, 18)}`,
  pageStretch: `${picture(6.5, 3, 11, 18)}<ellipse cx="12" cy="12" rx="1.9" ry="4.8" fill="currentColor"/>${frame(6.5, 3, 11, 18)}`,
  pageContain: `${picture(6.5, 8, 11, 8)}<circle cx="12" cy="12" r="1.9" fill="currentColor"/>${frame(6.5, 3, 11, 18)}`,
} as const satisfies Record<string, string>
/**
 * Follows the keys above, so renaming a drawing makes the compiler report typed uses of the old
 * name.
 */
export type DrawingName = keyof typeof DRAWINGS
