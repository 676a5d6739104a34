import { computed, ref, watch } from 'vue'
import { createDialogueState, type DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { nextDialogueStep } from '@/creation/engine/dialogue/steps'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import type { Transcript } from './useTranscript'

export type Question = DialogueState['current']

/** Which question is open, and the way from one to the next and back. */
export function useQuestions({ work, editing, generation }: Creator, { record }: Transcript) {
  const { draft, step, media, isLocked } = work
  /** Why the last answer was not taken. */
  const issue = ref('')
  /** What an answer has changed besides. */
  const notice = ref('')
  /** The assistant's word on a greeting. */
  const reply = ref('')

  /** Of the draft, and complete: what was made elsewhere may lack some of it. */
  function dialogue(): DialogueState {
    const whole = createDialogueState(draft.value)
    if (Object.keys(whole).length > Object.keys(draft.value.dialogue ?? {}).length)
      editing.fillIn((one) => (one.dialogue = whole))
    return draft.value.dialogue ?? whole
  }
  const state = computed(() => draft.value.dialogue ?? createDialogueState(draft.value))
  const question = computed(() => state.value.current)
  const canResume = computed(() => question.value !== '' || state.value.sceneConfirmed)
  const isFree = () => !isLocked.value && media.value.length === 0

  function ask(next: Question): void {
    const own = dialogue()
    own.current = next
    if (next !== 'price') delete own.priceDraft
    if (own.advice?.step !== next) delete own.advice
    step.value = next ? 'materials' : 'review'
    generation.accepted.value = false
  }

  /** To what is still to be asked, or to the brief as a whole. */
  const advance = () => ask(nextDialogueStep(draft.value))

  function resume(): void {
    if (isFree() && canResume.value) ask(question.value || nextDialogueStep(draft.value))
  }

  function start(mode: CreationDraft['mode']): void {
    if (canResume.value && mode === draft.value.mode) return resume()
    if (!editing.chooseMode(mode)) return
    record('', { key: `creator.intent${mode}` })
    const { reference } = draft.value
    const lacksReference = mode === 'remix' && !reference && !dialogue().referenceLink
    ask(lacksReference ? 'reference' : nextDialogueStep(draft.value))
  }

  function edit(next: Question): void {
    if (!isFree()) return
    ask(next)
    generation.failure.value = ''
    notice.value = ''
  }

  /** One question back. False where there is none to go back from. */
  function back(): boolean {
    if (isLocked.value) return true
    const { trail, current } = dialogue()
    if (step.value === 'review') {
      if (trail.at(-1) === 'assets') trail.pop()
      edit('assets')
      return true
    }
    if (step.value === 'intent') return false
    // It was answered before and is open again.
    while (current && trail.at(-1) === current) trail.pop()
    const last = trail.pop()
    if (last) edit(last)
    else if (draft.value.mode === 'remix' && current !== 'reference') edit('reference')
    else {
      ask('')
      step.value = 'intent'
    }
    return true
  }

  /** A draft that is opened in the middle of its questions goes on with them. */
  function goOn(): void {
    const own = dialogue()
    const isAsking = step.value === 'brief' || step.value === 'materials'
    const next = nextDialogueStep(draft.value)
    if (isAsking && media.value.length === 0 && !own.current && next)
      editing.fillIn(() => (own.current = next))
  }
  watch(draft, goOn, { immediate: true })

  function hush(): void {
    issue.value = ''
    reply.value = ''
  }
  // At once: what is said about the next answer must stay.
  watch([question, () => draft.value.template?.key], hush, { flush: 'sync' })

  return { state, question, canResume, issue, notice, reply, dialogue, start, resume, edit, back, advance }
}

export type Questions = ReturnType<typeof useQuestions>
