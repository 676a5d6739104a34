/*
 * Checks that an acceptance is reported once for each user and again after a failure. The API
 * module is mocked, while the consent and its report marks are the real ones; the second test
 * therefore signs in a user whom the first has not marked.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { recordLegalConsent } from '../api'
import { acceptLegalConsent } from './legalConsent'
import { reportLegalConsent } from './reportLegalConsent'

vi.mock('../api')

beforeEach(() => {
  vi.mocked(recordLegalConsent).mockReset().mockResolvedValue({ code: 0, message: '', data: null })
  acceptLegalConsent(new Date('2026-12-01T08:00:00Z'))
  signInAs(1)
})

it('tells the service once for each user of the phone, with the moment of the first acceptance', async () => {
  // The second call finds the first still under way; the one after them finds the version marked.
  await Promise.all([reportLegalConsent(), reportLegalConsent()])
  await reportLegalConsent()
  expect(recordLegalConsent).toHaveBeenCalledTimes(1)
  signInAs(2)
  await reportLegalConsent()
  expect(recordLegalConsent).toHaveBeenCalledTimes(2)
  expect(recordLegalConsent).toHaveBeenLastCalledWith({
    version: 'HK-1.2',
    acceptedAt: '2026-12-01T08:00:00.000Z',
    locale: 'en-US',
    platform: 'web',
  })
})

it('tells it again when the service did not hear', async () => {
  signInAs(3)
  vi.mocked(recordLegalConsent).mockRejectedValueOnce(new Error('no signal'))
  await reportLegalConsent()
  await reportLegalConsent()
  await reportLegalConsent()
  // The first call fails and leaves no mark, the second succeeds and sets it, the third sends
  // nothing.
  expect(recordLegalConsent).toHaveBeenCalledTimes(2)
})
