import { expect, it } from 'vitest'
import { SUPPORTED_LOCALES } from '@/core/messages/catalog'
import { createCreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import { checkPriceAnswer } from './priceAnswer'

const texts = import.meta.glob<string>('../dialogue/messages/creatorFlow/*.json', {
  import: 'priceRuleRequired',
  eager: true,
})

const draft = createCreationDraft()

it.each(SUPPORTED_LOCALES)('takes every example that it gives itself in %s', (locale) => {
  const text = texts[`../dialogue/messages/creatorFlow/${locale}.json`] ?? ''
  // What follows "for example", at each comma and "or".
  const [, examples = ''] = text.match(/(?:for example|例如|مثل)\s*(.+)[.。]$/) ?? []
  const each = examples.split(/, or |, |、|或| أو /)
  expect(each).toHaveLength(3)
  expect(each.map((example) => checkPriceAnswer('custom', example, draft))).toEqual([null, null, null])
})

it.each([
  ['custom', 'x'.repeat(4001), '', 'tooLong'],
  ['custom', ' ', '', 'offerRequired'],
  ['custom', 'As usual', '', 'offerRequired'],
  ['custom', '٣٨ ريال', '', null],
  ['custom', '全场八折', '', null],
  ['hidden', '', 'Half price today', null],
  ['hidden', '', 'Only HK$38', 'hiddenConflict'],
  ['hidden', '', 'فقط ٣٨ ريال', 'hiddenConflict'],
  ['hidden', '', '大碗42蚊', 'hiddenConflict'],
  ['hidden', '', '四十八元', 'hiddenConflict'],
  ['hidden', '買一送一', '一元復始，連中三元，正月十五元宵節快樂', null],
  ['hidden', 'Now 38 元', '', 'hiddenPriceInOffer'],
  ['hidden', 'Now AED 38', '', 'hiddenPriceInOffer'],
  ['hidden', 'Three mad days: 20 % off', '', null],
  ['hidden', 'خصم ٢٠٪', '', null],
  ['hidden', 'Come in', 'Noodles', 'offerRuleRequired'],
] as const)('a %s price with "%s", beside the copy "%s": %s', (mode, answer, facts, problem) => {
  const promotion = { ...draft, scene: 'promotion' as const, facts }
  const found = checkPriceAnswer(mode, answer, promotion)
  expect(found?.key ?? null).toBe(problem && `creatorFlow.${problem}`)
})

it('hides no prices of a menu that was typed without a currency', () => {
  const menu = { ...draft, scene: 'menu' as const, facts: '牛腩麵 45\n雲吞麵：42' }
  expect(checkPriceAnswer('hidden', '', menu)?.key).toBe('creatorFlow.hiddenConflict')
})

it.each(['大碗42蚊', 'large · 28 / 32'])('hides no prices while a dish says "%s"', (specification) => {
  const items = [{ ...createCreationItem(), name: 'Latte', specification }]
  expect(checkPriceAnswer('hidden', '', { ...draft, items })?.key).toBe('creatorFlow.hiddenConflict')
})
