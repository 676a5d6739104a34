/*
 * Checks the mark for right-to-left flipping on each known icon, and the empty box for unknown
 * names.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { ICON_PATHS, RTL_FLIP_ICONS, type IconName } from './icons'
import UiIcon from './UiIcon.vue'

test('marks only the icons that follow the reading direction', () => {
  const flipping = (Object.keys(ICON_PATHS) as IconName[]).filter(
    (name) => mount(UiIcon, { props: { name } }).attributes('data-rtl-flip') === 'true',
  )
  expect(new Set(flipping)).toEqual(RTL_FLIP_ICONS)
  // The fixed count makes a change to the set fail here until the number is changed as well.
  expect(flipping).toHaveLength(13)
})

test('draws an empty box for a name it does not know', () => {
  // 'constructor' exists on plain objects by inheritance, unlike 'cross'.
  for (const name of ['cross', 'constructor']) {
    const icon = mount(UiIcon, { props: { name: name as IconName, size: '1em' } })
    expect(icon.element.innerHTML).toBe('')
    expect(icon.attributes('width')).toBe('1em')
  }
})
