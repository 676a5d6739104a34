import { afterEach, beforeEach, expect, it } from 'vitest'
import { useCreatorDialogue, type CreatorDialogue } from '@/chat/dialogue/useCreatorDialogue'
import { useUnderstanding, type Understanding } from '@/chat/semantic/useUnderstanding'
import { t } from '@/core/messages/catalog'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { startCreatorPhone, type CreatorPhone } from '../creation/creatorPhone'

let phone: CreatorPhone
let talk: CreatorDialogue
let help: Understanding
beforeEach(async () => {
  phone = await startCreatorPhone((creator) => {
    talk = useCreatorDialogue(creator)
    help = useUnderstanding(creator, talk)
  })
  await phone.open('/create/ai')
})
afterEach(() => phone.close())

const draft = () => phone.creator().work.draft.value
const changes = () =>
  Object.fromEntries((help.semantic.candidate.value?.changes ?? []).map(({ field, after }) => [field, after]))

async function say(text: string): Promise<void> {
  talk.text.value = text
  void help.send()
  await phone.settle()
}

it.each([
  ['Three bowls for HK$100, until Sunday, in red', 'Three bowls for HK$100', 'until Sunday', 'in red'],
  ['三碗麵100元，到星期日，紅色', '三碗麵100元', '到星期日', '紅色'],
  ['三碗面100元，到星期日，红色', '三碗面100元', '到星期日', '红色'],
  ['ثلاثة أطباق 100 ريال، حتى الأحد، باللون الأحمر', 'ثلاثة أطباق 100 ريال', 'حتى الأحد', 'باللون الأحمر'],
])(
  'understands "%s", and changes nothing before the merchant has agreed',
  async (said, priceText, timing, style) => {
    await say(said)
    expect([help.semantic.phase.value, draft().timing]).toEqual(['proposal', ''])
    expect(changes()).toEqual({ scene: 'promotion', priceMode: 'custom', priceText, timing, style })
    help.semantic.accept()
    expect(draft()).toMatchObject({ scene: 'promotion', timing, style, requirements: said })
    expect([talk.question.value, talk.text.value, help.semantic.active.value]).toEqual(['theme', '', false])
  },
)

it.each([
  ['20% off', 'make it 30% off', '30% off'],
  ['送飲品', '改送甜品', '送甜品'],
  ['全單八折', '改做七折', '全單七折'],
  ['Two bowls for $60', 'make it $55', 'Two bowls for $55'],
  ['20% off and a free drink', 'make it 25% off', '25% off and a free drink'],
  ['Free tote bag, 20% off', 'cancel the tote bag', '20% off'],
  ['20% off', 'also free delivery', '20% off\nfree delivery'],
  ['20% off', 'cancel the 20% off', ''],
])('has of "%s" and "%s" what was said last', async (first, last, offers) => {
  talk.start('image')
  for (const answer of ['promotion', 'Tea time', 'Freshly made']) talk.answer(answer)
  for (const words of [first, last]) {
    await say(words)
    help.semantic.accept()
  }
  expect([draft().dialogue?.priceText, draft().facts]).toEqual([offers, 'Freshly made'])
})

it('gives ideas when asked for some, and takes one by its number', async () => {
  talk.start('image')
  talk.answer('promotion')
  await say('Any ideas?')
  const ideas = talk.options.value.filter(({ suggestion }) => suggestion)
  expect([ideas.length, talk.text.value, draft().messages.at(-1)?.key]).toEqual([
    3,
    '',
    'creatorChat.adviceMessage',
  ])
  await say('2')
  expect([draft().theme, talk.question.value]).toEqual([ideas[1]?.value, 'content'])
})

it('asks back when it understands nothing', async () => {
  talk.start('image')
  talk.answer('promotion')
  await say('!?')
  expect(talk.messageText(draft().messages.at(-1) ?? {})).toBe(
    t('creatorChat.clarifyField', { field: t('creatorSemantic.fields.theme') }),
  )
})

it('takes words as an answer where nobody understands more', async () => {
  await phone.elsewhere('POST /service/switches', { feature: 'understanding', value: false })
  talk.start('image')
  talk.answer('promotion')
  await say('Crab curry')
  expect([draft().theme, help.semantic.active.value]).toEqual(['Crab curry', false])
})

it('keeps the text when no answer comes, and lets the merchant go on with it', async () => {
  talk.start('image')
  talk.answer('promotion')
  phone.befall('POST /creator/semantic/understand', 'endless')
  await say('Crab curry')
  await phone.pass(13)
  expect([help.semantic.phase.value, help.semantic.reason.value, talk.text.value]).toEqual([
    'error',
    'timeout',
    'Crab curry',
  ])
  help.semantic.direct()
  expect([draft().theme, help.semantic.active.value]).toEqual(['Crab curry', false])
})

it('lets go of a proposal as soon as the merchant types on', async () => {
  await say('Three bowls for HK$100')
  talk.text.value += ', please'
  expect([help.semantic.phase.value, help.semantic.candidate.value]).toEqual(['idle', null])
})

it('lets new words take the place of what the ad said', async () => {
  const first = 'Beef noodles, HK$48, until Sunday, in red'
  await say(first)
  help.semantic.accept()
  talk.answer('Slow-cooked beef')
  talk.answer('none')
  await say('Change the date to next Friday')
  help.semantic.accept()
  expect(draft()).toMatchObject({ timing: 'next Friday', requirements: first })

  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.pass(60)
  const madeId = phone.creator().work.adId.value
  expect(phone.creator().work.media.value).toHaveLength(1)
  await say('Change the price to HK$35')
  expect(changes()).toEqual({ priceText: 'HK$35' })
  help.semantic.accept()
  expect(draft()).toMatchObject({ parentAdId: madeId, requirements: first })
  expect([talk.question.value, draft().dialogue?.priceText]).toEqual(['', 'HK$35'])

  await say('Change the text to Simmered for hours')
  expect(changes()).toEqual({ content: 'Simmered for hours' })
  help.semantic.accept()

  await say('Make the headline larger')
  expect([help.semantic.active.value, draft().requirements]).toEqual([
    false,
    `${first}\nMake the headline larger`,
  ])
})

const nothing = (intent: string, patch: object = { style: null }) => ({
  path: '/creator/semantic/understand',
  answer: { code: 0, data: { status: 'proposal', intent, patch } },
})
it.each([
  ['asks back', nothing('clarify')],
  ['has ideas', nothing('consult')],
  ['finds no change', nothing('change')],
  ['gives back what it was told', nothing('change', { style: 'in red', priceMode: 'custom' })],
  ['is switched off', { feature: 'understanding', value: false }],
])('files no price and no date unasked when the service %s', async (_, change) => {
  await say('Beef noodles, HK$48, until Sunday, in red')
  help.semantic.accept()
  talk.answer('Slow-cooked beef')
  talk.answer('none')
  await phone.elsewhere('POST /service/switches', change)
  const { requirements } = draft()
  for (const words of [
    '唔係42，係45',
    '全部八折',
    'Happy hour 4-7pm',
    'ends January 5',
    '延長到星期日',
    '唔好寫價錢',
    '價錢錯咗',
  ]) {
    await say(words)
    expect([help.semantic.reason.value, draft().requirements]).toEqual(['empty', requirements])
  }
  const wishes = ['Make the price larger', 'غير لون السعر', 'كبّر السعر']
  for (const wish of wishes) await say(wish)
  expect([help.semantic.active.value, draft().requirements]).toEqual([
    false,
    [requirements, ...wishes].join('\n'),
  ])
  await say('45 guests')
  help.semantic.direct()
  expect(draft().requirements).toContain('45 guests')
})

it('takes a typed menu as the answer that it asked for', async () => {
  talk.start('image')
  for (const answer of ['menu', 'Noodles']) talk.answer(answer)
  await say('牛腩麵 48\n凍奶茶 20')
  expect([draft().facts, talk.question.value]).toEqual(['牛腩麵 48\n凍奶茶 20', 'price'])
  await say(t('creatorFlow.useContentPrice'))
  talk.updatePriceDraftText('牛腩麵 45\n凍奶茶 20')
  talk.submitPrice()
  expect([draft().facts, draft().dialogue?.priceText, talk.question.value]).toEqual([
    '牛腩麵 45\n凍奶茶 20',
    '',
    'style',
  ])
})

it('takes a dish with a new price for no date, though nobody reads along', async () => {
  await phone.elsewhere('POST /service/switches', { feature: 'understanding', value: false })
  draft().items = [{ ...createCreationItem(), name: '凍奶茶' }]
  talk.start('image')
  for (const answer of ['promotion', 'Tea time', 'Freshly made', '凍奶茶 20']) talk.answer(answer)
  await say('凍奶茶 18')
  expect([draft().items[0]?.price.amount, draft().timing, talk.question.value]).toEqual([18, '', 'timing'])
  expect(talk.notice.value).toBe(t('creatorChat.stillOpen'))
})

it('says which question is still open after other words were taken', async () => {
  talk.start('image')
  talk.answer('promotion')
  await say('in red')
  help.semantic.accept()
  expect([draft().style, talk.question.value, talk.notice.value]).toEqual([
    'in red',
    'theme',
    t('creatorChat.stillOpen'),
  ])
})
