import { afterEach, beforeEach, expect, it } from 'vitest'
import { useCreatorDialogue, type CreatorDialogue } from '@/chat/dialogue/useCreatorDialogue'
import { t } from '@/core/messages/catalog'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { firstCreationProblem } from '@/creation/engine/rules/creationRules'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

let phone: CreatorPhone
let talk: CreatorDialogue
beforeEach(async () => {
  phone = await startCreatorPhone((creator) => (talk = useCreatorDialogue(creator)))
  await phone.open('/create/ai')
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const draft = () => work().draft.value

async function say(...replies: string[]) {
  for (const reply of replies) {
    talk.text.value = reply
    talk.send()
    await phone.settle()
  }
}
async function tap(...values: string[]) {
  for (const value of values) {
    const option = talk.options.value.find((one) => one.value === value)
    if (!option) throw new Error(`nobody offers ${value}`)
    talk.pick(option)
    await phone.settle()
  }
}
const isReady = () => work().step.value === 'review' && firstCreationProblem(draft()) === null

it('has the brief of a holiday greeting after six taps', async () => {
  talk.start('image')
  await tap('holiday', t('creatorFlow.theme_holiday1'), 'blessing')
  await tap(t('creatorFlow.blessingSuggestion', { theme: draft().theme }), t('creatorFlow.style2'), 'none')
  expect(isReady()).toBe(true)
  expect(draft()).toMatchObject({ scene: 'holiday', theme: 'Mid-Autumn reunion' })
})

it('keeps a suggested text true to its theme and dishes until the merchant writes their own', async () => {
  talk.start('image')
  await tap('holiday', t('creatorFlow.theme_holiday1'), 'blessing')
  await tap(t('creatorFlow.blessingSuggestion', { theme: draft().theme }))
  draft().theme = 'Eid'
  await phone.settle()
  expect(draft().facts).toBe(t('creatorFlow.blessingSuggestion', { theme: 'Eid' }))

  const [soup, rice] = ['Soup', 'Rice'].map((name) => ({ ...createCreationItem(), name }))
  if (!soup || !rice) return
  draft().items = [soup, rice]
  talk.edit('content')
  await tap('Soup\nRice')
  draft().items = [rice]
  await phone.settle()
  expect(draft().facts).toBe('Rice')
  draft().facts = 'Our rice'
  draft().items = [soup]
  await phone.settle()
  expect(draft().facts).toBe('Our rice')
})

const typedPromotion = ['Two for one', 'Promotion', 'Lemon tea', 'Iced lemon tea', 'Buy one, get one free']

it('has the brief of a promotion from typed answers alone', async () => {
  await say(...typedPromotion, '20–31 October', 'fresh, with lemons', 'option 2')
  expect(isReady()).toBe(true)
  expect(draft()).toMatchObject({
    scene: 'promotion',
    requirements: 'Two for one',
    theme: 'Lemon tea',
    facts: 'Iced lemon tea',
    timing: '20–31 October',
    style: 'fresh, with lemons',
    dialogue: { priceDecision: 'custom', priceText: 'Buy one, get one free', assetsChoice: 'none' },
  })
})

it('asks again for what a new purpose leaves open, and for nothing else', async () => {
  await say(...typedPromotion, 'omit', 'fresh', 'option 1')
  while (talk.question.value !== 'scene') talk.back()
  await tap('menu')
  expect(talk.notice.value).toBe(t('creatorFlow.sceneChangedReset'))
  expect(talk.question.value).toBe('price')
  await say('Lemon tea HK$18')
  expect(isReady()).toBe(true)
  expect(draft()).toMatchObject({ theme: 'Lemon tea', facts: 'Iced lemon tea', style: 'fresh', timing: '' })
})

it.each([
  [[], 'x'.repeat(6001), 'creatorFlow.tooLong', 6000],
  [['Two for one', 'Promotion'], 'x'.repeat(121), 'creatorFlow.tooLong', 120],
  [typedPromotion.slice(0, 4), 'as usual', 'creatorFlow.offerRequired', 0],
  [['Moon', 'Holiday poster', 'Moon'], 'a party', 'creatorFlow.holidayModeRequired', 0],
  [[...typedPromotion, 'omit', 'fresh'], 'photos', 'creatorChat.assetsUnclear', 0],
])('after %j keeps what it cannot take, and says why', async (before, reply, key, n) => {
  await say(...before)
  const messages = draft().messages.length
  await say(reply)
  expect(talk.issue.value).toBe(t(key, { n }))
  expect([talk.text.value, draft().messages.length]).toEqual([reply, messages])
})

it('fills the price form in for the merchant to check, and hides no price without an offer', async () => {
  await say('Two for one', 'Promotion', 'Lemon tea', 'Iced lemon tea HK$18')
  await say(t('creatorFlow.useContentPrice'))
  expect(talk.priceDraft.value).toMatchObject({ text: 'Iced lemon tea HK$18', preset: 'content' })
  expect(talk.text.value).toBe('')
  talk.selectPriceMode('hidden')
  expect(talk.submitPrice()).toBe(false)
  expect(talk.issue.value).toBe(t('creatorFlow.hiddenConflict'))

  talk.edit('content')
  await say('Iced lemon tea')
  talk.selectPriceMode('hidden')
  talk.updatePriceDraftText('Buy one, get one free')
  expect(talk.submitPrice()).toBe(true)
  const dialogue = { priceDecision: 'hidden', priceText: 'Buy one, get one free' }
  expect([draft().dialogue, talk.question.value]).toEqual([expect.objectContaining(dialogue), 'timing'])
})

it('answers a greeting, which keeps no ad from being made', async () => {
  talk.start('image')
  await say('Hi!')
  expect([talk.reply.value, talk.text.value]).toEqual([t('creatorChat.greeting'), 'Hi!'])
  await tap('notice')
  expect([talk.reply.value, talk.text.value]).toEqual(['', ''])

  await phone.go('/create/ai?adId=121')
  await say('你好')
  expect([talk.reply.value, talk.text.value]).toEqual([t('creatorChat.greeting'), ''])
})

it('takes a link as what the ad is to look like, with words about it', async () => {
  talk.start('remix')
  await say('like the other shop')
  expect(talk.issue.value).toBe(t('creatorFlow.referenceInvalid'))
  await say('https://example.com/poster')
  talk.referenceNext()
  expect(talk.issue.value).toBe(t('creatorFlow.referenceNotesRequired'))
  await say('the large red letters')
  await say('and its frame')
  expect(draft().dialogue).toMatchObject({ referenceNotes: 'the large red letters\nand its frame' })
  talk.text.value = 'https://example.com/street red lanterns'
  talk.referenceNext()
  expect(talk.question.value).toBe('scene')
  expect(draft().dialogue).toMatchObject({
    referenceLink: 'https://example.com/street',
    referenceNotes: 'red lanterns',
  })
})

it('goes on after a reload with the same question and what was typed', async () => {
  await say('Two for one', 'Promotion')
  talk.text.value = 'Lemon'
  await phone.settle()
  await phone.reload()
  expect([talk.question.value, talk.text.value]).toEqual(['theme', 'Lemon'])
})

it('goes on with a saved talk at its open question, and has none for a finished ad', async () => {
  const workOf = async (name: string) => (await phone.ads()).find((ad) => ad.name === name)?.id
  await phone.go(`/create/ai?adId=${await workOf('Late supper')}`)
  expect(talk.question.value).toBe('style')
  await say('warm light', 'option 1')
  expect(isReady()).toBe(true)
  await phone.go(`/create/ai?adId=${await workOf('Noodles from the wok')}`)
  expect([talk.question.value, draft().outputType, work().media.value.length]).toEqual(['', 'video', 1])
})
