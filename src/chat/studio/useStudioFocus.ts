import { nextTick, onMounted, ref, watch, type Ref } from 'vue'
import type { Studio } from './useStudio'

const byId = (id: string) => document.getElementById(id)

/** Brings what is asked next into sight, and has it read out once. */
export function useStudioFocus(
  { creator, view, dialogue, semantic, conversation }: Studio,
  hasLittleRoom: Readonly<Ref<boolean>>,
) {
  const { tasks, activeWaitBatchId } = conversation
  /** For whoever goes on typing, whom the focus does not lead to the new question. */
  const spoken = ref('')

  /** The versions that the merchant waits for, or did until now; else the newest. */
  let waitedFor = ''
  watch(activeWaitBatchId, (id, before) => (waitedFor = id || before), { flush: 'sync' })
  function showMade(): void {
    const batchId = waitedFor || tasks.value.at(-1)?.batchId
    const card = byId(tasks.value.find((made) => made.batchId === batchId)?.localId ?? '')
    card?.scrollIntoView({ block: 'start' })
    card?.focus({ preventScroll: true })
  }

  function show(): HTMLElement | null {
    const heading = byId('cr-semantic-title') ?? byId('cr-question-title') ?? byId('cr-review-title')
    if (view.value === 'start' || view.value === 'generating') window.scrollTo({ top: 0 })
    else (heading?.closest('section, article') ?? byId('cr-result'))?.scrollIntoView({ block: 'start' })
    return heading
  }
  onMounted(show)
  // A keyboard that comes up leaves room for the question and its answers alone.
  watch(
    hasLittleRoom,
    () => document.activeElement === byId('creator-idea') && dialogue.question.value && show(),
    { flush: 'post' },
  )
  // Both take room from what is asked.
  const { draft } = creator.work
  watch([() => draft.value.template?.key, () => draft.value.reference], show, { flush: 'post' })

  watch(
    [view, dialogue.question, semantic.phase],
    ([shown], [before]) => {
      const hasWaited = before === 'generating' || before === 'loading'
      if (hasWaited && shown === 'review' && tasks.value.length > 0) return showMade()
      const heading = show()
      // The whole brief is to be read: it needs the keyboard's place.
      const isTyping = shown !== 'review' && document.activeElement === byId('creator-idea')
      spoken.value = (isTyping && heading?.textContent.trim()) || ''
      if (!isTyping) heading?.focus({ preventScroll: true })
    },
    { flush: 'post' },
  )

  // A greeting that was answered gives way to what is typed next.
  watch(dialogue.reply, (said) => said && byId('creator-idea')?.closest('textarea')?.select(), {
    flush: 'post',
  })

  /** Prices that were filled in, or are to be typed, come next. */
  async function toPrices(): Promise<void> {
    await nextTick()
    const field = byId('cr-price-input')
    // With the button that sends it.
    field?.closest('form')?.scrollIntoView({ block: 'nearest' })
    // An iPhone brings it above the keyboard, unless scrolling is ruled out.
    field?.focus()
  }

  /** Another brief has taken the place of the one below the cards. */
  async function toBrief(): Promise<void> {
    await nextTick()
    show()?.focus({ preventScroll: true })
  }
  return { spoken, toPrices, toBrief }
}
