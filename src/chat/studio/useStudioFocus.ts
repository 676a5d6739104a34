import { nextTick, onMounted, ref, watch } from 'vue'
import type { Studio } from './useStudio'

const byId = (id: string) => document.getElementById(id)

/** Brings what is asked next into sight, and has it read out once. */
export function useStudioFocus({ creator, view, dialogue }: Studio) {
  /** For whoever goes on typing, whom the focus does not lead to the new question. */
  const spoken = ref('')

  function show(): HTMLElement | null {
    const heading = byId('cr-question-title') ?? byId('cr-review-title')
    if (view.value === 'start' || view.value === 'generating') window.scrollTo({ top: 0 })
    else (heading?.closest('section') ?? byId('cr-result'))?.scrollIntoView({ block: 'start' })
    return heading
  }
  onMounted(show)
  // It stands above the question, and moves it down.
  watch(() => creator.work.draft.value.template?.key, show, { flush: 'post' })

  watch(
    [view, dialogue.question],
    () => {
      const heading = show()
      const isTyping = document.activeElement === byId('creator-idea')
      spoken.value = (isTyping && heading?.textContent.trim()) || ''
      if (!isTyping) heading?.focus({ preventScroll: true })
    },
    { flush: 'post' },
  )

  /** Prices that were filled in, or are to be typed, come next. */
  async function toPrices(): Promise<void> {
    await nextTick()
    const field = byId('cr-price-input')
    // With the button that sends it.
    field?.closest('form')?.scrollIntoView({ block: 'nearest' })
    field?.focus({ preventScroll: true })
  }
  return { spoken, toPrices }
}
