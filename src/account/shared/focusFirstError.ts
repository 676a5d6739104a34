import { nextTick } from 'vue'

/** After a check: brings the first field in error into sight and puts the cursor there. */
export async function focusFirstError(form: HTMLElement | null): Promise<void> {
  await nextTick()
  const field = form?.querySelector<HTMLElement>('[aria-invalid="true"]')
  field?.scrollIntoView({ block: 'center' })
  field?.focus({ preventScroll: true })
}
