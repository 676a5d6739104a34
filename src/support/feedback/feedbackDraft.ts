import { isOrderNumber } from '@/billing/refunds'
import { t } from '@/core/messages/catalog'
import { asText, oneOf } from '@/core/records'
import { typedLength } from '@/core/text/lengths'
import type { FeedbackWords } from '../sendFeedback'
import type { TemplateRefState } from './useLinkedTemplate'

/** In the order in which the form offers them. */
const FEEDBACK_CATEGORIES = ['usage', 'feature', 'content', 'billing', 'other'] as const

export const FEEDBACK_CONTENT_MIN = 5
export const FEEDBACK_CONTENT_MAX = 2000
export const FEEDBACK_CONTACT_MAX = 200
export const ORDER_NUMBER_MAX = 64

/** As the merchant typed it. */
export type FeedbackDraft = {
  /** Empty until one is chosen. */
  category: (typeof FEEDBACK_CATEGORIES)[number] | ''
  content: string
  contact: string
  orderNo: string
}

/** Nobody pays for a template. */
export const feedbackCategories = (isAboutTemplate: boolean) =>
  FEEDBACK_CATEGORIES.filter((category) => !isAboutTemplate || category !== 'billing')

export function readFeedbackDraft(
  { category, content, contact, orderNo }: Record<string, unknown>,
  isAboutTemplate: boolean,
): FeedbackDraft {
  return {
    category: oneOf(feedbackCategories(isAboutTemplate), category) ?? '',
    content: asText(content),
    contact: asText(contact),
    orderNo: isAboutTemplate ? '' : asText(orderNo),
  }
}

/** What a page that leads here has filled in already. */
export function filledIn(query: Record<string, unknown>, isAboutTemplate: boolean): Partial<FeedbackDraft> {
  const category = oneOf(feedbackCategories(isAboutTemplate), query.category)
  return {
    ...(category && { category }),
    ...(!isAboutTemplate && isOrderNumber(query.orderNo) && { orderNo: query.orderNo }),
  }
}

/** The text that says what is wrong, for each part of the form that must be put right. */
export type FeedbackProblems = Partial<Record<keyof FeedbackDraft | 'template', string>>

export function feedbackProblems(
  { category, content, contact, orderNo }: FeedbackDraft,
  template: TemplateRefState,
): FeedbackProblems {
  const problems: FeedbackProblems = {}
  const length = typedLength(content)
  if (!category) problems.category = 'set.feedbackErrCategory'
  if (length < FEEDBACK_CONTENT_MIN) problems.content = 'set.feedbackErrShort'
  if (length > FEEDBACK_CONTENT_MAX) problems.content = 'set.feedbackErrLong'
  if (typedLength(contact) > FEEDBACK_CONTACT_MAX) problems.contact = 'set.feedbackErrContact'
  if (category === 'billing' && orderNo.trim() && !isOrderNumber(orderNo.trim())) {
    problems.orderNo = 'set.feedbackErrOrderNo'
  }
  if (template === 'unavailable') problems.template = 'set.feedbackErrTemplateUnavailable'
  else if (template !== 'ready') problems.template = 'set.feedbackErrTemplatePending'
  return problems
}

export function feedbackWords(draft: FeedbackDraft, templateKey: string): FeedbackWords {
  const category = draft.category || 'other'
  return {
    category,
    content: draft.content.trim(),
    contact: draft.contact.trim() || undefined,
    orderNo: (category === 'billing' && draft.orderNo.trim()) || undefined,
    templateKey: templateKey || undefined,
  }
}

/** For a service that does not know feedback about payments yet. Other feedback it knows. */
export function feedbackInPlainWords(words: FeedbackWords): FeedbackWords | undefined {
  const { category, content, contact, orderNo } = words
  if (category !== 'billing') return undefined
  const line = orderNo ? `${t('set.feedbackOrderNoLine', { no: orderNo })}\n` : ''
  return { category: 'other', content: line + content, contact }
}
