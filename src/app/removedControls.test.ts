/*
 * Presses a button that then leaves the page, and checks which element holds the focus in the end.
 * The listener sits on the window, so it is installed once and survives the new body that each
 * case writes.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { followRemovedControls } from './removedControls'

beforeAll(followRemovedControls)

test.each([
  ['the next thing in the list', 'first', 'second'],
  ['the last one that is left', 'second', 'first'],
  ['the heading above', 'dismiss', 'heading'],
  ['the heading above, also once the answer is there', 'waiting', 'heading'],
  ['nothing new, where the page has chosen', 'chosen', 'field'],
])('after a button that has gone, the keyboard goes on with %s', async (_, pressed, heir) => {
  document.body.innerHTML = `<main><h1>Page</h1><section><h2 id="heading">Brief</h2>
    <ul><li><button id="first"></button></li><li><button id="second"></button></li></ul>
    <p><button id="dismiss"></button></p><p><button id="waiting" aria-busy="true"></button></p>
    <p><button id="chosen"></button></p><input id="field"></section></main>`
  const button = document.getElementById(pressed)
  button?.addEventListener('click', () => {
    // Still in the page and busy, the button keeps the follower asking frame after frame until it
    // goes, here after 50 ms.
    if (pressed === 'waiting') return void setTimeout(() => button.parentElement?.remove(), 50)
    button.parentElement?.remove()
    if (pressed === 'chosen') document.getElementById('field')?.focus()
  })
  // The follower reads the focused element, and a click from code moves no focus.
  button?.focus()
  button?.click()
  await vi.waitFor(() => expect(document.activeElement?.id).toBe(heir))
})
