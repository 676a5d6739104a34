/*
 * Checks the words for each consent state in a table, then works the mounted section through its
 * row and its sheet. The consent API, the toast and the confirm sheet are mocked, while the state
 * between them is real, so a choice is followed from the press to the text in the row.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { showToast } from 'vant'
import { getAIConsent, recordAIConsent } from '@/consents/api'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import AIConsentSettings from './AIConsentSettings.vue'
import { consentLabel, consentPosition, consentText } from './consentPosition'

vi.mock('@/consents/api')
vi.mock('@/ui/sheets/confirm')
// Only the toast is replaced; the rest of vant stays real for the components that are mounted.
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
enableAutoUnmount(afterEach)

/**
 * Noon UTC falls on the same calendar day in nearly every time zone, so the expected date hardly
 * depends on the machine.
 */
const day = '2026-11-17T12:00:00.000Z'
const notFound = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })
const noAnswer = new ApiError('', { isTransportError: true })

let userId = 0
// A new user for each test, so that no choice made by an earlier one shows.
beforeEach(() => {
  signInAs(++userId)
})

it.each([
  ['accepted', day, 'Agreed · 11/17/2026', 'You agreed on 11/17/2026.'],
  ['accepted', '', 'Agreed', 'Agreed'],
  ['declined', '', 'Not agreed', 'AI processing is off (you didn'],
  ['revoked', day, 'Withdrawn · 11/17/2026', 'You withdrew consent on 11/17/2026.'],
  ['outdated', day, 'Needs review', 'The notice has changed.'],
  ['none', '', 'Not agreed', 'You haven'],
] as const)('%s (%s) reads "%s"', (state, recordedAt, label, text) => {
  // The choice is "accepted" in every row, which shows that the words follow the state. With
  // `decidedAt` empty, the date comes from `recordedAt`.
  const decision = { version: '1', choice: 'accepted', decidedAt: '', recordedAt } as const
  const status = { version: '1', state, decision }
  const position = consentPosition('ready', { status, unsupported: false, session: null })
  expect(consentLabel(position)).toBe(label)
  expect(consentText(position)).toContain(text)
})

async function openSection() {
  const section = mount(AIConsentSettings, { global: { plugins: [messageCatalog] } })
  await flushPromises()
  // Looked up in the whole document, because the sheet need not stand inside the section's own
  // element.
  const sheetButton = () => document.querySelector<HTMLElement>('.ui-sheet__footer button')
  async function press(target: 'row' | 'sheet') {
    if (target === 'row') await section.get('button').trigger('click')
    else sheetButton()?.click()
    await flushPromises()
  }
  return { section, press }
}

it('works with this run’s choice where the service keeps none', async () => {
  vi.mocked(getAIConsent).mockRejectedValue(notFound)
  const { section, press } = await openSection()
  expect(section.text()).toContain('Not agreed')
  await press('row')
  await press('sheet')
  expect(section.text()).toContain('Agreed · ')
  expect(showToast).toHaveBeenCalledWith('AI processing is on.')

  // Stands for a merchant who confirms at once; only a `run` that gives exactly true counts as
  // done.
  vi.mocked(useConfirmSheet).mockImplementation(async ({ run }) => (await run?.()) === true)
  await press('row')
  await press('sheet')
  expect(section.text()).toContain('Withdrawn · ')
  // After the 404 both choices stayed in the app, and none was sent.
  expect(recordAIConsent).not.toHaveBeenCalled()
})

it('asks again when the status could not be read', async () => {
  // The first read gets no answer at all, which is a failure; the later 404 is an answer, and
  // means that no consent is kept.
  vi.mocked(getAIConsent).mockRejectedValueOnce(noAnswer).mockRejectedValue(notFound)
  const { section, press } = await openSection()
  expect(section.get('[role=alert]').text()).toContain('Tap to retry')
  await press('row')
  expect(section.text()).toContain('Not agreed')
})
