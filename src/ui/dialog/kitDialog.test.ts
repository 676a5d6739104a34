import { expect, it, vi } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { openKitDialog } from './kitDialog'

it('takes the keys of a sheet below, and gives them back', async () => {
  document.body.innerHTML = '<div aria-modal="true"></div>'
  const sheet = document.querySelector('[aria-modal]')
  const sheetHears = vi.fn()
  document.addEventListener('keydown', sheetHears, true)
  const press = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))

  const answer = openKitDialog({ title: 'No plan yet', message: '', confirmText: 'OK' })
  expect(sheet?.hasAttribute('inert')).toBe(true)
  expect([press('Tab'), press('Escape')]).toEqual([true, false])
  expect(await answer).toBe(false)
  expect(sheetHears).not.toHaveBeenCalled()

  press('Tab')
  expect(sheetHears).toHaveBeenCalledOnce()
  expect(sheet?.hasAttribute('inert')).toBe(false)
})

it('closes unanswered when the merchant who saw it is signed out', async () => {
  const user = signInAs(1)
  const answer = openKitDialog({ title: 'Not enough credits', message: '', confirmText: 'Contact support' })
  user.logout()
  expect(await answer).toBe(false)
})
