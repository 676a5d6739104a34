import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { isAIConsentOff } from '@/consents/ai/consent'
import { ensureAIConsent } from '@/consents/ai/gate'
import { comebacks } from '@/core/async/comebacks'
import { currentLocale } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { MAX_REQUIREMENTS } from '../dialogue/answers'
import { applySemanticPatch, proposesNothing, type SemanticProposal } from './semanticPatch'
import { buildSemanticRequest, type SemanticContext, type SemanticStep } from './semanticRequest'
import {
  getSemanticStatus,
  UNDERSTANDING_TIME,
  understandMessage,
  type SemanticAnswer,
  type SemanticStatus,
} from './understanding'

/** From this form of the request on, the service may answer with advice. */
const WITH_ADVICE = 4

/** The talk that is helped. */
interface Talk {
  text: () => string
  /** What is typed now may be more than an answer. */
  eligible: () => boolean
  step: () => SemanticStep
  /** Takes the text as the answer to the open question. */
  direct: () => void
  /** Words that nobody has understood may be taken as they are. */
  mayBeDirect: () => boolean
  context: (step: SemanticStep) => SemanticContext
  /** Shows ideas or a question back. False when there is nothing to show. */
  advise: (answer: SemanticAnswer, text: string, step: SemanticStep) => boolean
  /** Takes words that change no answer as a wish of their own. False where they may be more. */
  takeWish: () => boolean
  commit: (proposal: SemanticProposal, text: string, step: SemanticStep) => void
}

type Reason = 'failed' | 'timeout' | 'tooLong' | 'empty'

/** Has the service read what the phone does not understand, and proposes what it would change. */
export function useSemanticAssist({ work }: Creator, talk: Talk) {
  const { plain, adId, step: stage, isLocked, media } = work
  const user = useUserStore()
  const phase = ref<'idle' | 'waiting' | 'proposal' | 'error'>('idle')
  const reason = ref<Reason>('failed')
  const candidate = shallowRef<SemanticProposal | null>(null)
  const message = ref('')
  const status = shallowRef<SemanticStatus | null>(null)
  const active = computed(() => phase.value !== 'idle')

  /** What was sent, and the patch that came back. */
  let sent = { text: '', step: 'welcome' as SemanticStep, patch: null as unknown }
  let turn = 0
  let request = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined

  function cancel(): void {
    turn++
    request.abort()
    clearTimeout(timer)
    phase.value = 'idle'
    candidate.value = null
  }

  function fail(why: Reason): void {
    reason.value = why
    phase.value = 'error'
  }

  let probe = new AbortController()
  async function readStatus(): Promise<void> {
    probe.abort()
    const own = (probe = new AbortController())
    const found = await getSemanticStatus(own.signal)
    if (probe === own) status.value = found
  }

  function direct(): void {
    if (isLocked.value) return
    cancel()
    talk.direct()
  }

  /** Nobody reads the words. */
  const goWithout = () => (talk.mayBeDirect() ? direct() : fail('empty'))

  const isIdle = () => !isLocked.value && phase.value !== 'waiting' && talk.text().trim() !== ''

  /** False where the merchant has yet to say whether AI may read along. */
  async function mayAsk(): Promise<boolean> {
    if (status.value?.enabled === false) return true
    const own = turn
    const isAllowed = await ensureAIConsent('assist')
    if (turn !== own) return false
    if (!isAllowed && isAIConsentOff()) goWithout()
    return isAllowed && isIdle()
  }

  /** `again`: the merchant wants it understood, and not taken as it is. */
  async function send(again = false): Promise<void> {
    if (!isIdle()) return
    if (!talk.eligible()) return direct()
    if (!(await mayAsk())) return

    cancel()
    const own = turn
    const isCurrent = () => turn === own
    request = new AbortController()
    message.value = talk.text().trim()
    sent = { text: message.value, step: talk.step(), patch: null }
    reason.value = 'failed'
    phase.value = 'waiting'
    timer = setTimeout(() => {
      cancel()
      fail('timeout')
    }, UNDERSTANDING_TIME)
    try {
      await understand(isCurrent, again)
    } catch {
      if (isCurrent()) fail('failed')
    } finally {
      if (isCurrent()) clearTimeout(timer)
    }
  }

  async function understand(isCurrent: () => boolean, again: boolean): Promise<void> {
    const { text, step } = sent
    const { signal } = request
    const found = await getSemanticStatus(signal)
    if (!isCurrent()) return
    status.value = found
    if (found?.enabled === false && !again) return goWithout()
    if (text.length > MAX_REQUIREMENTS) return fail('tooLong')
    if (!found?.enabled || !found.available) return fail('failed')

    const context = found.contract >= WITH_ADVICE ? talk.context(step) : undefined
    const asked = buildSemanticRequest(plain.value, text, step, context)
    const answer = await understandMessage(asked, signal)
    if (!isCurrent()) return
    if (answer.status !== 'proposal') {
      return fail(answer.status === 'unavailable' && answer.reason === 'timeout' ? 'timeout' : 'failed')
    }
    if (answer.intent === 'consult' || answer.intent === 'clarify') {
      // Whatever it shows changes the talk, which ends this.
      if (!context || !talk.advise(answer, text, step)) return fail('empty')
      return cancel()
    }
    if (proposesNothing(asked, answer.patch) && talk.takeWish()) return cancel()
    sent.patch = answer.patch
    propose()
  }

  function propose(): SemanticProposal | null {
    const proposal = applySemanticPatch(plain.value, sent.patch, sent.text, sent.step)
    if (typeof proposal === 'string') {
      fail(proposal)
      return null
    }
    candidate.value = proposal
    phase.value = 'proposal'
    return proposal
  }

  function accept(): void {
    if (phase.value !== 'proposal' || isLocked.value) return cancel()
    const { text, step } = sent
    const proposal = propose()
    if (!proposal) return
    cancel()
    talk.commit(proposal, text, step)
  }

  /** What is being understood is the talk as it stands. A renewed session is still the same merchant's. */
  const talkAsItStands = () =>
    active.value && [
      ...[plain.value, adId.value, stage.value, isLocked.value, media.value.length],
      ...[user.userInfo?.id, currentLocale()],
    ]
  watch(talkAsItStands, (now, before) => now && before && cancel(), { flush: 'sync' })
  watch([comebacks, () => user.userInfo?.id, currentLocale], readStatus, { immediate: true })
  onScopeDispose(() => {
    cancel()
    probe.abort()
  })

  return { phase, reason, candidate, message, status, active, send, accept, direct, cancel }
}
