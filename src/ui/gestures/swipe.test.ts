import { expect, it } from 'vitest'
import { isSwipe, isSwipeable, neighbourTab, swipeAxis } from './swipe'

it.each([
  [9, 9, null],
  [12, 10, 'y'],
  [-13, 10, 'x'],
])('%d px across and %d px along goes %s', (dx, dy, axis) => {
  expect(swipeAxis(dx, dy)).toBe(axis)
})

it.each([
  ['slow and long enough', 80, 1000, 400, true],
  ['slow and too short', -79, 1000, 400, false],
  ['a quarter of a narrow panel', 50, 1000, 200, true],
  ['a flick', -35, 50, 400, true],
  ['too slow for a flick', 35, 100, 400, false],
  ['too short for a flick', 25, 10, 400, false],
])('%s', (_, dx, elapsed, width, counts) => {
  expect(isSwipe(dx, elapsed, width)).toBe(counts)
})

it('finds the tab that the finger uncovers, the other way round in Arabic', () => {
  const tabs = ['ads', 'products', 'stores']
  expect(neighbourTab(tabs, 'ads', -50, false)).toBe('products')
  expect(neighbourTab(tabs, 'ads', 50, false)).toBeUndefined()
  expect(neighbourTab(tabs, 'ads', 50, true)).toBe('products')
  expect(neighbourTab(tabs, 'gone', -50, false)).toBeUndefined()
})

it('leaves fields, sliders and whatever a page marks to themselves', () => {
  const area = document.createElement('div')
  area.innerHTML = '<p><b></b></p><p data-swipe-ignore><b></b></p><input><p role="slider"><b></b></p>'
  const parts = [...area.querySelectorAll('b, input')]
  expect(parts.map((part) => isSwipeable(part, area))).toEqual([true, false, false, false])
})
