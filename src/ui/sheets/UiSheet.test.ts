/*
 * Mounts real sheets in the document and drives them from outside with keys, taps, pointer events
 * and a popstate event, then looks at the focus, `inert` and the `show` prop. `openSheet` plays
 * the owner: it passes each `update:show` back as a prop, so a sheet that asks to close does
 * close. `press` sends its key to whatever has the focus, so the place where an earlier step left
 * it decides who hears the next key.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { registerFloatingLayer, unregisterFloatingLayer } from './floatingLayers'
import UiSheet from './UiSheet.vue'

enableAutoUnmount(afterEach)

type Props = InstanceType<typeof UiSheet>['$props']

/** A sheet whose owner does what it asks for. */
async function openSheet(title: string, props: Partial<Props> = {}, content = '<button>Only</button>') {
  const sheet = mount(UiSheet, {
    props: { show: false, title, ...props, 'onUpdate:show': (show) => void sheet.setProps({ show }) },
    slots: { default: content },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  // Shown only after mounting, so that opening is a change from false to true, as it is for an
  // owner that keeps the sheet around.
  await sheet.setProps({ show: true })
  await flushPromises()
  const panel = document.querySelector<HTMLElement>(`[role="dialog"][aria-label="${title}"]`)
  if (!panel) throw new Error('The sheet is not there')
  // Reads the owner's side, so a panel still on its way out counts as closed.
  return { sheet, panel, isOpen: () => sheet.props('show') }
}

async function press(key: string, shiftKey = false): Promise<boolean> {
  const event = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true })
  document.activeElement?.dispatchEvent(event)
  await flushPromises()
  // True when a handler took the key. False leaves it to the browser, which does not move the
  // focus for a scripted Tab.
  return event.defaultPrevented
}

function addButton(): HTMLButtonElement {
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  return button
}

test('the page behind is out of reach until the last sheet has closed', async () => {
  const app = document.body.appendChild(document.createElement('div'))
  app.id = 'app'
  await openSheet('Lower')
  await openSheet('Upper')
  // The first entry is taken with both sheets open, the second after one Escape, the third after
  // the last sheet has closed.
  const isInert = [app.hasAttribute('inert')]
  for (let sheets = 0; sheets < 2; sheets++) {
    await press('Escape')
    isInert.push(app.hasAttribute('inert'))
  }
  app.remove()
  expect(isInert).toEqual([true, true, false])
})

test('Escape closes one sheet at a time and the focus goes back to where it came from', async () => {
  const opener = addButton()
  const lower = await openSheet('Lower')
  const inner = lower.panel.querySelector('button')
  inner?.focus()
  const upper = await openSheet('Upper')
  expect(document.activeElement).toBe(upper.panel)

  expect(await press('Escape')).toBe(true)
  expect([lower.isOpen(), upper.isOpen()]).toEqual([true, false])
  expect(document.activeElement).toBe(inner)

  await press('Escape')
  expect(lower.isOpen()).toBe(false)
  expect(document.activeElement).toBe(opener)
})

test('a sheet that is shown again is the top one; closing one below moves no focus', async () => {
  const first = await openSheet('First')
  const second = await openSheet('Second')
  await first.sheet.setProps({ show: false })
  expect(document.activeElement).toBe(second.panel)

  // First comes back above Second although it was mounted earlier: the order follows showing, not
  // mounting.
  await first.sheet.setProps({ show: true })
  await press('Escape')
  expect([first.isOpen(), second.isOpen()]).toEqual([false, true])
})

test('the focus goes back to where it came from when the lower sheet closes first', async () => {
  const opener = addButton()
  const lower = await openSheet('Lower')
  const upper = await openSheet('Upper')
  // The upper sheet was opened from within the lower one, so the place it came from closes here;
  // the opener of the lower sheet has to stand in for it.
  await lower.sheet.setProps({ show: false })
  await upper.sheet.setProps({ show: false })
  expect(document.activeElement).toBe(opener)
})

test('reading goes on from the heading above when the opener has gone with what was done', async () => {
  const part = document.body.appendChild(document.createElement('section'))
  part.innerHTML = '<h2>Products</h2><button>Add</button>'
  const opener = part.querySelector('button')
  opener?.focus()
  const { sheet } = await openSheet('Products')
  // Gone before the sheet closes, as when an action removes its own button; the heading of the
  // same section is what is left to return to.
  opener?.remove()
  await sheet.setProps({ show: false })
  await flushPromises()
  expect(document.activeElement).toBe(part.querySelector('h2'))
  part.remove()
})

test('Tab goes round inside the sheet, past what cannot be reached', async () => {
  const { panel } = await openSheet(
    'Form',
    {},
    `<button disabled>a</button><div inert><input></div><div style="display: none"><input></div>
     <input type="radio" name="way" id="chosen" checked><input type="radio" name="way" id="other">`,
  )
  const close = panel.querySelector('[aria-label="Close"]')
  // The stops are the close button and the chosen radio button. The focus starts on the panel,
  // from where Shift+Tab goes to the last stop; Tab then wraps to the first, and from there the
  // browser's own step stays inside, hence false.
  expect(await press('Tab', true)).toBe(true)
  expect(document.activeElement?.id).toBe('chosen')
  await press('Tab')
  expect(document.activeElement).toBe(close)
  expect(await press('Tab')).toBe(false)

  addButton()
  await press('Tab')
  expect(document.activeElement).toBe(close)
})

test('a sheet with nothing to focus keeps the focus itself', async () => {
  const { panel } = await openSheet('Note', { closable: false }, 'Text')
  expect(await press('Tab')).toBe(true)
  expect(document.activeElement).toBe(panel)
})

/** `later` counts in milliseconds from now. */
function tapOverlay(later: number): void {
  const tap = new MouseEvent('click', { bubbles: true })
  // An event's own `timeStamp` is read-only, so a property on the object has to shadow it.
  Object.defineProperty(tap, 'timeStamp', { value: performance.now() + later })
  document.querySelector('.van-overlay')?.dispatchEvent(tap)
}

const waysToClose: Record<string, (panel: HTMLElement) => void> = {
  button: (panel) => panel.querySelector<HTMLElement>('[aria-label="Close"]')?.click(),
  Escape: () => void press('Escape'),
  overlay: () => tapOverlay(500),
  back: () => window.dispatchEvent(new PopStateEvent('popstate')),
  grip: (panel) => {
    const grip = panel.querySelector('.ui-sheet__grip')
    grip?.dispatchEvent(new PointerEvent('pointerdown', { clientY: 0 }))
    // 90 px down and none sideways is past the 72 px that `closesSheet` asks for.
    grip?.dispatchEvent(new PointerEvent('pointerup', { clientY: 90 }))
  },
}

test.each([
  ['an open sheet', {}, 'button Escape overlay back grip'],
  ['one that is not closable', { closable: false }, 'overlay back'],
  [
    'one whose overlay and way back are off',
    { closeOnOverlay: false, closeOnPopstate: false },
    'button Escape grip',
  ],
  ['one whose guard refuses', { guard: () => Promise.resolve(false) }, ''],
  ['one whose guard fails', { guard: () => Promise.reject(new Error('offline')) }, ''],
])('%s closes by the ways it offers', async (_, props, ways) => {
  const closing: string[] = []
  for (const [way, use] of Object.entries(waysToClose)) {
    const { sheet, panel, isOpen } = await openSheet('Sheet', props)
    await new Promise(requestAnimationFrame)
    use(panel)
    await flushPromises()
    if (!isOpen()) closing.push(way)
    // A sheet that refused is still open; left there, the next lookup by the same title would find
    // the old panel.
    sheet.unmount()
  }
  expect(closing.join(' ')).toBe(ways)
})

test('the second half of a double tap leaves the sheet open that the first half opened', async () => {
  const { isOpen } = await openSheet('Sheet')
  // 200 ms after opening is too soon, while the table above closes a sheet with a tap at 500.
  tapOverlay(200)
  await flushPromises()
  expect(isOpen()).toBe(true)
})

test('an open menu takes Escape first and closes with the sheet it hangs in', async () => {
  const { sheet, panel, isOpen } = await openSheet('Sheet')
  // Closing takes the menu off the list, so a later round over the layers cannot call it again.
  const close = vi.fn(() => unregisterFloatingLayer('menu'))
  registerFloatingLayer({ id: 'menu', anchor: () => panel.querySelector('button'), close })

  await press('Escape')
  expect(isOpen()).toBe(true)
  await sheet.setProps({ show: false })
  expect(close).toHaveBeenCalledOnce()
})
