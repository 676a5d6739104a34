/*
 * Checks the label fitting and the layout drawing by their numbers and by a short written form of
 * the drawn parts. The helper drawn() puts one slot into a square layout and joins what it holds,
 * so a whole slot compares as one string.
 */
import { expect, it } from 'vitest'
import { fitText } from './fitText'
import { drawLayout, layoutHeight, type LayoutContent } from './layoutDrawing'

it('shrinks a label before it loses its end', () => {
  // The text is about 7 ems wide and would fit at 5.5, so the largest size, 3, holds.
  expect(fitText('Fresh Milk Tea', 39, 3, 1.6)).toEqual({ text: 'Fresh Milk Tea', size: 3 })
  expect(fitText('Signature Roasted Chicken Rice Set', 47.2, 3.5).text).toBe('Signature Roasted Chicke…')
  // Each of these characters counts as 1 em: 6 / 3 gives size 2.
  expect(fitText('牛肉麵', 6, 3, 1)).toEqual({ text: '牛肉麵', size: 2 })
  // At the smallest size, 1, the ellipsis and one character need 1.55 of the 1 there is, so not
  // even the ellipsis is left.
  expect(fitText('牛肉麵', 1, 3, 1).text).toBe('')
})

// 9:16 gives 100 * 16 / 9. A zero or unreadable side falls back to a square.
it.each([
  ['9:16', 177.78],
  ['4:3', 75],
  ['0:9', 100],
  ['wide', 100],
])('is 100 wide and, for %s, %s high', (ratio, height) => {
  expect(layoutHeight(ratio)).toBeCloseTo(height, 2)
})

const place = { x: 0.1, y: 0.5, w: 0.5, h: 0.4 }

/** What is written and which pictures are shown in one slot of a square drawing. */
function drawn(slot: object, content: LayoutContent = {}): string {
  const [only] = drawLayout({ slots: [{ key: 'product', ...place, ...slot }] }, '1:1', content, 'shade')
  return (only?.parts ?? [])
    .map(({ tag, text, attributes }) => text ?? attributes.href ?? `${tag} ${attributes.fill}`)
    .join(' | ')
}

const noodles = { imageUrl: '/noodles.png', displayLines: ['Beef noodles', 'HK$52'] }

it('fills the slots with an ad, and shows what will stand in the others', () => {
  const products = [noodles]
  expect(drawn({ index: 0 }, { products })).toBe('/noodles.png | rect url(#shade) | Beef noodles | HK$52')
  expect(drawn({ index: 0 }, { products: [{ imageUrl: '/a.png' }] })).toBe('/a.png')
  expect(drawn({ index: 3 }, { products })).toBe('rect var(--brand-soft) | Product 4')
  // A slot without an index takes no product, though one is given, and is named as the first.
  expect(drawn({}, { products })).toBe('rect var(--brand-soft) | Product 1')
  expect(drawn({ key: 'logo' }, { showLogo: true, logoUrl: '/logo.png' })).toBe('/logo.png')
  expect(drawn({ key: 'logo' }, { showLogo: true, logoUrl: '' })).toBe('rect var(--surface) | LOGO')
  expect(drawn({ key: 'topLabel' }, { topLabel: 'Lunch' })).toBe('Lunch')
  expect(drawn({ key: 'slogan' }, { bottomText: 'Every day' })).toBe('Every day')
  expect(drawn({ key: 'topLabel' })).toBe('rect var(--line-strong)')
  expect(drawn({ key: 'topLabel' }, { editable: true })).toBe('+ Add Text')
})
