import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ignoreSecondTaps } from './secondTaps'

beforeAll(ignoreSecondTaps)

const pressed = vi.fn<(name: string) => void>()
beforeEach(() => {
  pressed.mockClear()
  history.replaceState(null, '', '/list')
  document.body.innerHTML =
    '<button id="next"></button><button id="menu" aria-expanded="false"></button><button id="leave"></button>' +
    '<div role="dialog"><button id="delete"></button></div>'
  for (const element of document.querySelectorAll('button'))
    element.addEventListener('click', () => pressed(element.id))
  document.getElementById('leave')?.addEventListener('click', () => history.replaceState(null, '', '/page'))
})

let now = 0

test.each<[string, [id: string, after: number, x?: number][], string[]]>([
  [
    'counts on the same page',
    [
      ['next', 0],
      ['next', 90],
    ],
    ['next', 'next'],
  ],
  [
    'does not close the menu that the first one opened',
    [
      ['menu', 0],
      ['menu', 90],
    ],
    ['menu'],
  ],
  [
    'presses nothing on the next page',
    [
      ['leave', 0],
      ['next', 90],
    ],
    ['leave'],
  ],
  [
    'presses nothing in the sheet that the first one opened',
    [
      ['next', 0],
      ['delete', 90],
    ],
    ['next'],
  ],
  [
    'counts elsewhere',
    [
      ['leave', 0],
      ['next', 90, 80],
    ],
    ['leave', 'next'],
  ],
  [
    'counts a moment later',
    [
      ['menu', 0],
      ['menu', 500],
    ],
    ['menu', 'menu'],
  ],
  [
    'is the only one that is lost',
    [
      ['menu', 0],
      ['menu', 90],
      ['menu', 90],
    ],
    ['menu', 'menu'],
  ],
])('a second tap %s', (_, taps, heard) => {
  now += 5000
  for (const [id, after, x = 0] of taps) {
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX: x })
    Object.defineProperty(click, 'timeStamp', { value: (now += after) })
    document.getElementById(id)?.dispatchEvent(click)
  }
  expect(pressed.mock.calls.map(([id]) => id)).toEqual(heard)
})
