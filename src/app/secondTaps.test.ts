/*
 * Replays taps against a clock, a frame and a spot under the finger that the test controls, and
 * compares the buttons that heard a click with the expected ones. The first table covers a tap
 * that soon follows another; the second covers taps on a layer that has just come up. The
 * listeners are installed once and remember the last touch from case to case, so the clock only
 * moves on and a long gap separates the cases.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { noteArrival } from '@/ui/gestures/arrivals'
import { ignoreSecondTaps } from './secondTaps'

beforeAll(ignoreSecondTaps)

const pressed = vi.fn<(name: string) => void>()
/**
 * What the page has at the spot of the last tap; the code under test compares it with the control
 * that was tapped.
 */
let underFinger: Element | null = null

beforeEach(() => {
  pressed.mockClear()
  vi.spyOn(document, 'elementFromPoint').mockImplementation(() => underFinger)
  // Reads the variable at each call, so moving it on moves the clock.
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  // Draws at once, so a tap counts as seen at the very moment it was made.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => draw())
  // The path tells one page from the next, and an earlier case may have left it at /page.
  history.replaceState(null, '', '/list')
  document.body.innerHTML =
    '<main id="page"><button id="key"></button><button id="next-key"></button><button id="back" data-app-back></button>' +
    '<button id="menu" aria-expanded="false"></button><button id="heart" aria-pressed="false"></button>' +
    '<button id="leave"></button><button id="remove"></button></main>' +
    '<div id="sheet"><button id="delete"></button></div>'
  for (const element of document.querySelectorAll('button'))
    element.addEventListener('click', () => pressed(element.id))
  // Only the path changes. The same buttons remain, yet the next tap falls on another page.
  document.getElementById('leave')?.addEventListener('click', () => history.replaceState(null, '', '/page'))
  document.getElementById('remove')?.addEventListener('click', ({ target }) => (target as Element).remove())
})

let now = 0

/**
 * Sends the press and then the click, as the press decides whether the click is lost. Detail is 1
 * because a click with 0 passes as one by keyboard or code.
 */
function tap(id: string, x = 0, press: PointerEventInit = {}): void {
  const element = document.getElementById(id)
  for (const part of ['pointerdown', 'click']) {
    const event = new PointerEvent(part, { bubbles: true, cancelable: true, detail: 1, clientX: x, ...press })
    // An event's own time is read-only and real, so a property on the object itself covers it.
    Object.defineProperty(event, 'timeStamp', { value: now })
    element?.dispatchEvent(event)
  }
  // A button that removed itself leaves nothing here, which tells the code that the place has
  // changed.
  underFinger = element?.isConnected ? element : null
}

/**
 * The second number is the time since the tap before, in milliseconds; the third is the distance
 * sideways, where less than 24 counts as the same place.
 */
type Taps = [id: string, after: number, x?: number][]
// The heart shows the rule for switches: taps fall at 0, 200, 399 and 400 ms, all measured from
// the first one that counted, so only the last counts again. After leaving, each lost tap starts
// the pause anew: 300 and 699 are lost, 1099 comes 400 after and counts.
test.each<[string, Taps, string[]]>([
  [
    'counts on the same control',
    [
      ['key', 0],
      ['key', 90],
    ],
    ['key', 'key'],
  ],
  [
    'counts on the key beside it',
    [
      ['key', 0],
      ['next-key', 90, 10],
    ],
    ['key', 'next-key'],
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
      ['key', 90],
    ],
    ['leave'],
  ],
  [
    'presses nothing that moved into the place',
    [
      ['remove', 0],
      ['delete', 90],
    ],
    ['remove'],
  ],
  [
    'on the next page is followed by none before a pause',
    [
      ['leave', 0],
      ['key', 300],
      ['key', 399],
      ['key', 400],
    ],
    ['leave', 'key'],
  ],
  [
    'on a row that moved up is the only one that is lost',
    [
      ['remove', 0],
      ['delete', 90],
      ['delete', 90],
    ],
    ['remove', 'delete'],
  ],
  [
    'counts elsewhere',
    [
      ['leave', 0],
      ['key', 90, 80],
    ],
    ['leave', 'key'],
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
    'takes nothing back',
    [
      ['heart', 0],
      ['heart', 200],
      ['heart', 199],
      ['heart', 1],
    ],
    ['heart', 'heart'],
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
    now += after
    tap(id, x)
  }
  expect(pressed.mock.calls.map(([id]) => id)).toEqual(heard)
})

/** Tapped on while nothing seemed to happen; then it comes up. */
test.each<[string, string, Taps, string[]]>([
  [
    'in a sheet counts after a pause',
    'sheet',
    [
      ['delete', 100],
      ['delete', 300],
      ['delete', 399],
      ['delete', 400],
    ],
    ['delete'],
  ],
  [
    'on a page counts after a pause that begins when it is there',
    'page',
    [
      ['next-key', 399],
      ['next-key', 400],
    ],
    ['next-key'],
  ],
  [
    'that a slow phone tells of late counts no more than the next one',
    'sheet',
    [
      ['delete', -1],
      ['delete', 399],
      ['delete', 400],
    ],
    ['delete'],
  ],
  ['elsewhere in it counts', 'sheet', [['delete', 1, 24]], ['delete']],
  ['on the way back counts', 'page', [['back', 1]], ['back']],
  ['on a control that stayed counts', 'page', [['key', 1]], ['key']],
  [
    'on what the closing sheet uncovers counts',
    'sheet',
    [
      ['delete', 400],
      ['next-key', 400],
    ],
    ['delete', 'next-key'],
  ],
])('a tap %s', (_, layer, taps, heard) => {
  now += 5000
  tap('key')
  pressed.mockClear()
  // Longer than the 400 ms of a second tap, so what is lost from here on is lost because of the
  // arrival. The tap before it is needed: without a known finger nothing counts as unseen.
  now += 2000
  noteArrival(document.getElementById(layer))
  for (const [id, after, x = 0] of taps) {
    now += after
    tap(id, x)
  }
  expect(pressed.mock.calls.map(([id]) => id)).toEqual(heard)
})

test('a screen reader presses when it likes', () => {
  now += 5000
  tap('key')
  noteArrival(document.getElementById('sheet'))
  // A mouse press without pressure is the sign of a screen reader, and such a press is not marked
  // as lost.
  tap('delete', 0, { pointerType: 'mouse', pressure: 0 })
  expect(pressed.mock.lastCall).toEqual(['delete'])
})

test('a tap after something was typed counts on whatever has come up', () => {
  now += 5000
  tap('leave')
  // Typing makes the code forget both the finger and the last tap. Without it, the tap 90 ms later
  // on the next page would be lost. It must be an InputEvent, as a plain event is ignored.
  document.body.dispatchEvent(new InputEvent('input', { bubbles: true }))
  now += 90
  tap('key')
  expect(pressed.mock.calls).toEqual([['leave'], ['key']])
})
