import { computed, ref, shallowRef, watch } from 'vue'
import { defineStore } from 'pinia'
import { ensureAIConsent } from '@/consents/ai/gate'
import { comebacks } from '@/core/async/comebacks'
import { sameUser } from '@/core/async/sameUser'
import { isAIConsentRequiredError, isBillingBlockError } from '@/core/http/errors'
import { plainCopy } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { readCharacterJob, sameCharacterJob, type CharacterJob } from '@/generation/characterJob'
import { draftOf } from './characterDraft'
import { newOrder, orderOnce, type NamedBrief } from './characterOrder'
import { forgetStoredDraft, readStoredDraft, storeDraft } from './storedDraft'

/**
 * Orders characters, one at a time. An order belongs to its merchant and not to the page: it goes on when they leave,
 * and whoever comes back meanwhile finds it under way.
 */
export const useCharacterOrders = defineStore('characterOrders', () => {
  const user = useUserStore()
  const once = computed(() => orderOnce(user.userInfo?.id))
  const isSubmitting = ref(false)
  /** The key of what became of the last order, when nothing did. */
  const problem = ref('')
  /** What is being made, each time that an order has led to it. */
  const job = shallowRef<CharacterJob | null>(null)

  function takeUpJob(): boolean {
    const userId = user.userInfo?.id
    job.value = readCharacterJob(userId)
    if (!job.value) return false
    // The job holds all of it. Otherwise the old form would be there again once the character is made.
    forgetStoredDraft(userId, job.value)
    problem.value = ''
    return true
  }

  async function look(): Promise<void> {
    const { open, ask, settle, isSettledElsewhere } = once.value
    const userId = user.userInfo?.id
    // Its job would take the place of a newer one.
    if (isSettledElsewhere()) settle()
    if (!open.value) return
    // After the tab was closed, the order is all that is left of the merchant's words.
    if (readStoredDraft(userId) === 'none') storeDraft(userId, draftOf(open.value.character))
    const isSameUser = sameUser()
    const { kind } = await ask()
    if (kind === 'refused') settle()
    if (kind === 'done' && isSameUser()) takeUpJob()
  }

  let looking: Promise<void> | undefined
  /** Learns what became of an order without an answer: there is a job, or nothing of it was done, or it stays open. */
  function lookUp(): Promise<void> {
    looking ??= look().finally(() => (looking = undefined))
    return looking
  }

  /** Gives the key of what the merchant is to read. */
  async function place(character: NamedBrief): Promise<string> {
    const isSameUser = sameUser()
    if (!(await ensureAIConsent()) || !isSameUser()) return ''
    await lookUp()
    if (!isSameUser() || takeUpJob()) return ''

    const { open, submit } = once.value
    // Nobody pays for what they have changed since, and not for both.
    if (open.value && !sameCharacterJob(open.value.character, character)) return 'common.unconfirmed'
    const order = open.value ?? (await newOrder(character))
    // Meanwhile another window may have begun one, and there is room for one job only.
    if (!isSameUser() || takeUpJob()) return ''
    const outcome = await submit(order)
    if (!isSameUser()) return ''
    if (outcome.kind === 'refused') throw outcome.error
    if (outcome.kind === 'done') takeUpJob()
    return outcome.kind === 'done' || hasOwnDialog(outcome.error) ? '' : 'common.unconfirmed'
  }

  async function submit(character: NamedBrief): Promise<void> {
    if (isSubmitting.value) return
    const isSameUser = sameUser()
    isSubmitting.value = true
    problem.value = ''
    const wrong = await place(plainCopy(character)).catch((error) =>
      hasOwnDialog(error) ? '' : 'charCreate.submitFailed',
    )
    if (!isSameUser()) return
    problem.value = wrong
    isSubmitting.value = false
  }

  watch(
    () => user.userInfo?.id,
    () => {
      isSubmitting.value = false
      problem.value = ''
      job.value = null
    },
    { flush: 'sync' },
  )
  // Wherever the merchant is by then: they may have paid.
  watch([() => user.userInfo?.id, comebacks], () => void lookUp(), { immediate: true })

  return { isSubmitting, problem, job, submit }
})

const hasOwnDialog = (error: unknown) => isBillingBlockError(error) || isAIConsentRequiredError(error)
