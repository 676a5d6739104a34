import { afterEach, beforeEach, expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useCreatorRecords } from '@/chat/history/useCreatorRecords'
import { noteComeback } from '@/core/async/comebacks'
import { t } from '@/core/messages/catalog'
import { startTalkPhone, type TalkPhone } from './talkPhone'

let phone: TalkPhone
let adsBefore: number
beforeEach(async () => {
  phone = await startTalkPhone()
  adsBefore = (await phone.ads()).length
  await phone.open('/create/ai')
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const talk = () => phone.conversation()
const theme = () => work().draft.value.theme
const newAds = async () => (await phone.ads()).length - adsBefore

async function say(text: string, seconds = 0): Promise<void> {
  work().draft.value.theme = text
  work().draft.value.messages.push({ role: 'user', text, at: new Date().toISOString() })
  await (seconds ? phone.pass(seconds) : phone.settle())
}
async function save(): Promise<void> {
  void work().save()
  await phone.pass(2)
}

/** The newest of all creations, as whoever begins another talk finds them. */
async function newestRecords() {
  const scope = effectScope()
  const nowhere = { title: '', conversationId: '', adIds: [] }
  const records = scope.run(() =>
    useCreatorRecords(
      () => 0,
      () => nowhere,
    ),
  )
  records?.open()
  await phone.settle()
  scope.stop()
  return records?.rows.value.slice(0, 2) ?? []
}

it('finds a talk again from its first answer on, though the app was closed before the service heard of it', async () => {
  const [before] = await newestRecords()
  expect([talk().conversationId.value, theme()]).toEqual(['', ''])
  await say('Crab curry')
  await phone.reload('/create/ai')
  const [found, next] = await newestRecords()
  expect([found?.title, next?.key]).toEqual(['Crab curry', before?.key])
  await phone.findAgain(found?.conversationId ?? '')
  expect([theme(), work().step.value]).toEqual(['Crab curry', 'brief'])
})

it('saves a talk as one ad, which stands in the history as that talk', async () => {
  const [before] = await newestRecords()
  await say('Crab curry')
  const id = talk().conversationId.value
  await save()
  for (const text of ['Crab curry for two', 'Crab curry for three']) {
    await phone.findAgain(id)
    await say(text)
    await phone.findAgain(id)
    expect(theme()).toBe(text)
    await save()
  }
  expect([await newAds(), (await newestRecords())[1]?.key]).toEqual([1, before?.key])
})

it('goes on with the same talk, and what was said last, when its ad is opened from a list', async () => {
  await say('Crab curry')
  const id = talk().conversationId.value
  await save()
  const adId = work().adId.value
  await say('Crab curry for two')
  await phone.reload(`/create/ai?adId=${adId}`)
  expect([talk().conversationId.value, theme(), work().hasUnsaved.value]).toEqual([
    id,
    'Crab curry for two',
    true,
  ])
})

it('saves a talk as the ad that another window has made of it', async () => {
  await say('Crab curry', 2)
  const other = phone.creator().work
  await phone.open(`/create/ai?conv=${talk().conversationId.value}`)
  void other.save()
  await phone.pass(2)
  noteComeback()
  await phone.settle()
  expect(work().adId.value).toBe(other.adId.value)
})

it('puts a talk among the ads once, when the merchant leaves it where it was begun', async () => {
  await say('Crab curry')
  const id = talk().conversationId.value
  await phone.go('/home')
  expect([phone.address(), await newAds()]).toEqual(['/home', 1])
  window.localStorage.clear()
  await phone.reload(`/create/ai?conv=${id}`)
  await say('Crab curry for two')
  await phone.go('/home')
  expect([phone.address(), await newAds()]).toEqual(['/home', 1])
})

it('outlives the ad that it was saved as', async () => {
  await say('Crab curry')
  const id = talk().conversationId.value
  await save()
  await phone.elsewhere(`DELETE /ads/${work().adId.value}`)
  await phone.findAgain(id)
  expect([theme(), work().adId.value]).toEqual(['Crab curry', 0])
  await phone.go('/home')
  expect([phone.address(), await newAds()]).toEqual(['/home', 0])
})

it('goes back to the finished ad when its next version is given up', async () => {
  await say('Crab curry')
  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.pass(12)
  expect((await newestRecords())[0]?.meta).toContain(t('creatorSession.generated'))
  phone.creator().versions.adjust()
  await say('Crab curry, hotter', 2)
  void phone.creator().versions.returnToParent()
  await phone.pass(2)
  expect([theme(), work().media.value.length]).toEqual(['Crab curry', 1])
})
