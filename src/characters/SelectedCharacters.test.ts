import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import { messageCatalog, t } from '@/core/messages/catalog'
import SelectedCharacters from './SelectedCharacters.vue'

const lucky: Character = {
  source: 'official',
  id: 3,
  name: 'Lucky',
  url: '/lucky.png',
  referenceUrl: '/three-views.png',
  available: false,
  isDefault: false,
}

it.each([
  ['what a generation works from', lucky, false, '/three-views.png', 'Generation reference for Lucky'],
  [
    'the only picture there is',
    { ...lucky, referenceUrl: undefined },
    false,
    '/lucky.png',
    'Generation reference for Lucky',
  ],
  ['who it is', lucky, true, '/lucky.png', 'Lucky'],
])('shows %s', async (_, character, displayImage, picture, alt) => {
  const list = mount(SelectedCharacters, {
    props: { selected: [character], displayImage },
    global: { plugins: [messageCatalog] },
  })
  expect(list.get('img').attributes()).toMatchObject({ src: picture, alt })
  expect(list.get('[role=alert]').text()).toBe(t('characters.unavailable'))
  await list.get('button').trigger('click')
  expect(list.emitted('remove')).toEqual([[character]])
})
