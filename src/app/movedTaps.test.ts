import { expect, it, vi } from 'vitest'
import { followMovedTaps } from './movedTaps'

followMovedTaps()

it.each([
  ['still presses the button that moved away from it', 'save', 'page', 10, ['save']],
  ['presses nothing when the finger moved off the button', 'save', 'page', 90, ['page']],
  ['presses what it touches', 'save', 'icon', 10, ['icon']],
])('a tap %s', (_, pressed, clicked, clientX, heard) => {
  document.body.innerHTML = '<main id="page"><button id="save"><i id="icon"></i></button></main>'
  const hear = vi.fn<(id: string) => void>()
  for (const element of document.querySelectorAll('[id]'))
    element.addEventListener('click', ({ target }) => target === element && hear(element.id))
  const press = { bubbles: true, detail: 1 }
  document.getElementById(pressed)?.dispatchEvent(new MouseEvent('mousedown', { ...press, clientX: 10 }))
  document.getElementById(clicked)?.dispatchEvent(new MouseEvent('click', { ...press, clientX }))
  expect(hear.mock.calls.flat()).toEqual(heard)
})
