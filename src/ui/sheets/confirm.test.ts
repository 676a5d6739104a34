/*
 * Answers confirmation sheets as a user would, by clicks and keys in the document. Each test takes
 * the promise of `useConfirmSheet` first and awaits it last, since it settles only once the sheet
 * has been answered or closed.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { useConfirmSheet } from './confirm'

const find = (selector: string) => document.querySelector<HTMLElement>(selector)

async function click(selector: string): Promise<void> {
  await flushPromises()
  find(selector)?.click()
  await flushPromises()
}

const pressEscape = () =>
  document.body.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }),
  )

// A sheet stays in the document while it closes, and `askInSheet` may take a second to remove it;
// without this wait the next test could find the old buttons.
afterEach(() => vi.waitFor(() => expect(find('.ui-confirm')).toBeNull(), 2000))

test('the confirm button answers yes, everything else no', async () => {
  const yes = useConfirmSheet({ title: 'Delete?' })
  await click('[data-confirm-action]')
  expect(await yes).toBe(true)

  const no = useConfirmSheet({ title: 'Delete?' })
  await flushPromises()
  pressEscape()
  expect(await no).toBe(false)
})

test('a question ends with the session in which it was asked', async () => {
  const user = signInAs(1)
  const answer = useConfirmSheet({ title: 'Delete?' })
  await flushPromises()
  user.logout()
  expect(await answer).toBe(false)
})

test('stays open and busy while its work runs, and says why it failed', async () => {
  // One outcome for each run: a text is shown as it is, false and a thrown error give `errorText`,
  // and undefined counts as done.
  const outcomes = ['The display is offline.', false, new Error('network'), undefined]
  let finish = () => {}
  const run = vi.fn(async () => {
    await new Promise<void>((resolve) => (finish = resolve))
    const outcome = outcomes.shift()
    if (outcome instanceof Error) throw outcome
    return outcome
  })
  const answer = useConfirmSheet({ title: 'Restart?', run, errorText: 'Not restarted.' })

  for (const error of ['The display is offline.', 'Not restarted.', 'Not restarted.']) {
    await click('[data-confirm-action]')
    // Neither Escape nor cancel may end the question while `run` is pending.
    pressEscape()
    await click('[data-confirm-cancel]')
    expect(find('[role="alert"]')).toBeNull()
    finish()
    await flushPromises()
    expect(find('[role="alert"]')?.textContent).toBe(error)
  }
  await click('[data-confirm-action]')
  finish()
  expect(await answer).toBe(true)
  // Its buttons can still be reached while it closes.
  find('[data-confirm-action]')?.click()
  // Three failures and one success; the click during closing adds none.
  expect(run).toHaveBeenCalledTimes(4)
})
