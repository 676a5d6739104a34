/*
 * Checks the rules for a feedback draft: which problems each one raises, and what an address or a
 * stored draft may fill in.
 */
import { expect, it } from 'vitest'
import { feedbackProblems, filledIn, readFeedbackDraft, type FeedbackDraft } from './feedbackDraft'
import type { TemplateRefState } from './useLinkedTemplate'

/**
 * Valid as it stands, since an order number of spaces counts as none. Each row below changes just
 * what it tests.
 */
const draft: FeedbackDraft = { category: 'billing', content: 'Paid twice', contact: '', orderNo: ' ' }

// An order number is checked for billing alone, so "SV 1" raises nothing without a category. "
// four " is too short because its outer spaces do not count.
it.each<[string[], Partial<FeedbackDraft>, TemplateRefState?]>([
  [[], {}],
  [[], { content: '🍜🍜🍜🍜a', orderNo: ' SV-1 ' }],
  [['set.feedbackErrCategory'], { category: '', orderNo: 'SV 1' }],
  [['set.feedbackErrShort'], { content: ' four ' }],
  [['set.feedbackErrLong'], { content: 'x'.repeat(2001) }],
  [['set.feedbackErrContact'], { contact: 'x'.repeat(201) }],
  [['set.feedbackErrOrderNo'], { orderNo: 'SV 1' }],
  [['set.feedbackErrTemplateUnavailable'], {}, 'unavailable'],
  [['set.feedbackErrTemplatePending'], {}, 'error'],
])('asks for %j', (problems, given, template = 'ready') => {
  expect(Object.values(feedbackProblems({ ...draft, ...given }, template))).toEqual(problems)
})

it('takes from an address what its form has', () => {
  const query = { category: 'billing', orderNo: 'SV-1' }
  expect(filledIn(query, false)).toEqual(query)
  // A malformed order number is dropped, while the category beside it is kept.
  expect(filledIn({ ...query, orderNo: 'SV 1' }, false)).toEqual({ category: 'billing' })
  expect(filledIn(query, true)).toEqual({})
  expect(readFeedbackDraft({ ...query, content: 'Cut off' }, true)).toEqual({
    category: '',
    content: 'Cut off',
    contact: '',
    orderNo: '',
  })
})
