import { sameUser } from '@/core/async/sameUser'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { ApiError, errorReason } from '@/core/http/errors'
import { currentLocale } from '@/core/messages/catalog'
import { isNativePlatform } from '@/core/platform/platform'
import { isRecord } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { settings } from '@/core/settings'
import { stableStringify } from '@/core/stableStringify'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import { createFeedback, type FeedbackSubmission, type TicketStub } from './api'

type Origin = Pick<FeedbackSubmission, 'requestId' | 'page' | 'appVersion' | 'platform' | 'locale'>
/** All that the merchant says. */
export type FeedbackWords = Omit<FeedbackSubmission, keyof Origin>

interface SentFeedback extends Attempt {
  origin: Origin
  words: FeedbackWords
}

const originOf = (page: string): Origin => ({
  requestId: newRequestId(),
  page: page.slice(0, 200),
  appVersion: settings.versionName,
  platform: isNativePlatform() ? 'app' : 'web',
  locale: currentLocale(),
})

/** An older service refuses what it does not know yet, and gives no reason. */
function wantsPlainWords(error: unknown): boolean {
  return error instanceof ApiError && error.code === 400 && !errorReason(error)
}

export interface Feedback {
  /** What it is about; unanswered feedback about something else is left alone. */
  about: string
  words: FeedbackWords
  /** The address that it came from. */
  page: string
  /** The same for an older service. */
  plainWords?: FeedbackWords
}

/**
 * Makes one ticket of the same words, however often they are sent. Changed words are feedback of their own, and go out
 * at once: under the old id the service would answer with the old ticket, and they would be lost.
 */
export async function sendFeedback({ about, words, page, plainWords }: Feedback): Promise<TicketStub> {
  const isSameUser = sameUser()
  const once = sendOnce({
    record: storedRecord<SentFeedback>({
      key: `${userKey('tarvo-feedback-sent-v1', useUserStore().userInfo?.id)}:${about}`,
      storage: 'work',
      read: (value) => (isRecord(value) && value.origin && value.words ? (value as never) : null),
    }),
    async send({ origin, words }) {
      try {
        return (await createFeedback({ ...origin, ...words })).data
      } catch (error) {
        if (!plainWords || !wantsPlainWords(error) || !isSameUser()) throw error
        return (await createFeedback({ ...origin, ...plainWords })).data
      }
    },
  })

  const unanswered = once.open.value
  if (unanswered && stableStringify(unanswered.words) !== stableStringify(words)) once.settle()
  const outcome = await once.submit({ origin: originOf(page), words })
  if (outcome.kind !== 'done') throw outcome.error
  return outcome.answer
}
