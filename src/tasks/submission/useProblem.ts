import { nextTick, ref } from 'vue'

/** What stands in the way of the next step, and the field that it is about. */
export function useProblem() {
  const text = ref('')
  const field = ref('')

  function note(message: string, about = ''): void {
    text.value = message
    field.value = about
  }

  async function show(message: string, about = ''): Promise<void> {
    note(message, about)
    if (about) await leadTo(about)
  }

  /** The field comes into sight and takes the focus. */
  async function leadTo(about: string): Promise<void> {
    await nextTick()
    const element = document.getElementById(`nt-${about}`)
    const isControl = element?.matches('input, button, [tabindex]')
    const control = isControl ? element : element?.querySelector<HTMLElement>('input:enabled')
    element?.scrollIntoView({ block: 'center' })
    // An iPhone brings a field above the keyboard, unless scrolling is ruled out.
    control?.focus()
  }

  /** With fields: only a problem of one of these. */
  function clear(...about: string[]): void {
    if (about.length && !about.includes(field.value)) return
    text.value = ''
    field.value = ''
  }

  return { text, field, note, show, leadTo, clear }
}

export type Problem = ReturnType<typeof useProblem>
