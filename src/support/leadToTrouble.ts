import { nextTick } from 'vue'

/** Brings the merchant to the first thing in a form that is to be put right. */
export async function leadToTrouble(form: HTMLElement | null): Promise<void> {
  await nextTick()
  const field = form?.querySelector<HTMLElement>('.is-wrong input, [aria-invalid="true"]')
  field?.scrollIntoView({ block: 'center' })
  field?.focus({ preventScroll: true })
}
