import type { FeedbackSubmission } from '@/support/api'
import { address, kindBy, language, matching, oneOf, record, text, trimmed, type Check } from '../core/checks'

type Fields = Partial<Record<keyof FeedbackSubmission, Check>>

const sender = {
  requestId: text({ min: 1, max: 100 }),
  category: text(),
  page: text({ min: 1, max: 200 }),
  appVersion: matching(/^\d+\.\d+\.\d+$/),
  platform: oneOf('app', 'web'),
  locale: language,
} satisfies Fields

const words = { ...sender, content: trimmed(2000, 5) } satisfies Fields
const contact = trimmed(200)
const issue = record(words, { contact, templateKey: text({ min: 1 }) } satisfies Fields)

/** Two forms report: one names the ad or character, the other lets the merchant describe it. */
const report = record(
  {
    ...sender,
    content: trimmed(2000, 0),
    reportReason: oneOf('sexual', 'violence', 'hate', 'infringement', 'misleading', 'other'),
  } satisfies Fields,
  {
    reportSubject: matching(/^(ad|character):[1-9]\d{0,9}$/),
    reportSubjectText: trimmed(200),
    reportMediaUrl: address,
  } satisfies Fields,
)

/** What the app tells the merchant about a report in words of its own. */
export const REPORT_PROBLEMS: Readonly<Record<string, string>> = {
  reportReason: 'invalid_report_reason',
  reportSubjectText: 'report_subject_too_long',
  content: 'report_note_too_long',
}

export const feedbackSubmission = kindBy('category', {
  usage: issue,
  feature: issue,
  content: issue,
  other: issue,
  billing: record(words, { contact, orderNo: matching(/^[A-Za-z\d-]{1,64}$/) } satisfies Fields),
  ai_report: report,
})
