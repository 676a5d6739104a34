import { nextTick } from 'vue'

/**
 * After a check: brings the first field in error into sight and puts the cursor there. `otherwise` selects the field
 * to go on with when the trouble is not in one of them.
 */
export async function focusFirstError(form: HTMLElement | null, otherwise?: string): Promise<void> {
  await nextTick()
  const field =
    form?.querySelector<HTMLElement>('[aria-invalid="true"]') ??
    (otherwise ? form?.querySelector<HTMLElement>(otherwise) : null)
  field?.scrollIntoView({ block: 'center' })
  field?.focus({ preventScroll: true })
}
