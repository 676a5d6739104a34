/*
 * Makes the clipboard refuse, so that copyText falls back to a selected textarea and the copy
 * command.
 */
import { expect, it, vi } from 'vitest'
import { copyText } from './clipboard'

it('copies what it selects where the clipboard refuses, and gives the focus back', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('not allowed'))
  document.body.innerHTML = '<p><button>Copy</button></p>'
  const button = document.querySelector('button')
  button?.focus()
  const copied: unknown[] = []
  // Reads the selection while the command runs, since the textarea is removed right after it.
  document.execCommand = vi.fn(() => {
    const area = document.activeElement as HTMLTextAreaElement
    copied.push(area.value.slice(area.selectionStart, area.selectionEnd))
    return true
  })
  expect(await copyText('SV-7K2M9A')).toBe(true)
  expect(copied).toEqual(['SV-7K2M9A'])
  expect([document.activeElement, document.querySelector('textarea')]).toEqual([button, null])
})
