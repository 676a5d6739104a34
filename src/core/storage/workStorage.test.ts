/*
 * Runs the native side of the work storage against a fake database with room for five characters a
 * text, and follows a refused write and a refused removal until a later change carries them
 * through.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { workStorage } from './workStorage'

/**
 * Hoisted, as the mock factories run before the imports and need this state by then.
 */
const phone = vi.hoisted(() => ({ room: 5, texts: new Map<string, string>(), isShut: false }))
vi.mock('@/core/platform/platform', () => ({ isNativePlatform: () => true }))
vi.mock('./phoneDatabase', () => ({
  phoneDatabase: () => ({
    async write(key: string, { text }: { text: string }) {
      if (phone.isShut || text.length > phone.room) throw new Error('full')
      phone.texts.set(key, text)
    },
    async remove(key: string) {
      if (phone.isShut) throw new Error('shut')
      phone.texts.delete(key)
    },
  }),
}))

it('asks the phone again for what it refused, with the next change', async () => {
  const { write, remove } = workStorage()
  const kept = () => Object.fromEntries(phone.texts)
  write('old', 'tea')
  write('drawing', 'too large')
  write('word', 'soup')
  await flushPromises()
  expect(kept()).toEqual({ old: 'tea', word: 'soup' })
  // 'drawing' still counts as refused while its second try is under way; 'word' does not.
  expect([write('drawing', 'too large'), write('word', 'rice')]).toEqual([false, true])

  await flushPromises()
  phone.isShut = true
  remove('old')
  await flushPromises()
  Object.assign(phone, { room: 10, isShut: false })
  // A change to 'word' alone also retries 'drawing', whose nine characters now fit, and the
  // removal of 'old'.
  write('word', 'beef')
  await flushPromises()
  expect(kept()).toEqual({ drawing: 'too large', word: 'beef' })
})
