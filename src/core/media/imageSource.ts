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

/** Puts a file into an input as if the merchant had picked it there. */
export function pickFor(input: HTMLInputElement, file: File): void {
  const transfer = new DataTransfer()
  transfer.items.add(file)
  input.files = transfer.files
  input.dispatchEvent(new Event('change', { bubbles: true }))
}
