import { shallowRef } from 'vue'
import { getPlatform } from '@/core/platform/platform'

/** The file input that waits for a choice between album and camera. */
export const waitingInput = shallowRef<HTMLInputElement | null>(null)

/** Lets the merchant pick a picture for a file input. Screens call this and never click the input themselves. */
export function openImageInput(input: HTMLInputElement | null | undefined): void {
  if (!input || input.disabled) return
  // Android's own picker offers no camera.
  if (getPlatform() === 'android') waitingInput.value = input
  else input.click()
}

/** What was picked in a file input. That is emptied, so that the same file can be chosen again. */
export function takePickedFiles({ target }: Event): File[] {
  const field = target as HTMLInputElement
  const files = [...(field.files ?? [])]
  field.value = ''
  return files
}

/** Puts a file into an input as if the merchant had picked it there. */
export function pickFor(input: HTMLInputElement, file: File): void {
  const transfer = new DataTransfer()
  transfer.items.add(file)
  input.files = transfer.files
  input.dispatchEvent(new Event('change', { bubbles: true }))
}
