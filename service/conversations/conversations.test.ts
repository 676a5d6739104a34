import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ConversationSave, ConversationSnapshot } from '@/chat/conversation/conversation'
import type { CreatorTaskEntry } from '@/chat/conversation/taskCard'
import type { Ad } from '@/core/api/adRecord'
import { noteComeback } from '@/core/async/comebacks'
import { setCurrency } from '@/core/format/money'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { savedDraft } from '@/creation/engine/session/adCreation'
import { uploadAdBody } from '@/creation/upload/uploadAd'
import { startTalkPhone, type TalkPhone } from './talkPhone'

let phone: TalkPhone
let path: string
beforeEach(async () => {
  phone = await startTalkPhone()
  await phone.open('/create/ai')
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.settle()
  talk().returnToChat()
  await phone.pass(2)
  path = `/creator/conversations/${talk().conversationId.value}`
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const talk = () => phone.conversation()
const theme = () => work().draft.value.theme

async function type(changes: Partial<CreationDraft>, seconds = 2): Promise<void> {
  Object.assign(work().draft.value, changes)
  await phone.pass(seconds)
}

interface Standing {
  revision: number
  snapshot: ConversationSnapshot
}
const standing = () => phone.elsewhere<Standing>(`GET ${path}`)

async function typeElsewhere(changes: Partial<CreationDraft>, cards: CreatorTaskEntry[] = []): Promise<void> {
  const { revision, snapshot } = await standing()
  const { title } = snapshot
  const draft = { ...snapshot.draft, ...changes }
  const tasks = [...snapshot.tasks, ...cards]
  const save: ConversationSave = {
    title,
    storeId: null,
    expectedRevision: revision,
    syncWriter: 'another phone',
    snapshot: { ...snapshot, draft, tasks, updatedAt: new Date().toISOString() },
  }
  await phone.elsewhere(`PUT ${path}`, save)
}

function takePhoneAway(): void {
  window.localStorage.clear()
  window.sessionStorage.clear()
}

async function openOnNextPhone(): Promise<void> {
  const address = `/create/ai?conv=${talk().conversationId.value}`
  takePhoneAway()
  await phone.open(address)
}

it('goes on where the merchant left off, on the next phone', async () => {
  await type({ theme: 'Crab curry for two' })
  await openOnNextPhone()
  expect([theme(), talk().tasks.value.length, work().step.value]).toEqual(['Crab curry for two', 1, 'brief'])
})

it('goes along with another currency setting, whatever the service has kept', async () => {
  await type({ theme: 'Crab curry for two' })
  setCurrency('AED')
  await phone.reload()
  await phone.pass(2)
  setCurrency('HKD')
  expect([work().draft.value.currency, work().isDirty.value]).toEqual(['AED', false])
})

it('shows nothing in place of a talk that cannot be read, and reads it later', async () => {
  phone.befall('GET /creator/.*', 'lost')
  await openOnNextPhone()
  expect(talk().stage.value).toBe('failed')
  void talk().reload()
  await phone.settle()
  expect([talk().stage.value, theme()]).toEqual(['open', 'Crab curry'])
})

it.each(['lost', 'unanswered', 'late'] as const)(
  'has all words in the cloud after a save that was %s, and takes its own for nobody else’s',
  async (mishap) => {
    phone.befall('PUT /creator/.*', mishap)
    await type({ theme: 'Crab curry for two' })
    await type({ theme: 'Crab curry for three' }, 5)
    expect([(await standing()).snapshot.draft.theme, talk().conflictNotice.value]).toEqual([
      'Crab curry for three',
      null,
    ])
    phone.befall('PUT /creator/.*', mishap)
    await type({ theme: 'Crab curry for four' })
    await phone.reload()
    await type({ facts: 'With rice' }, 5)
    expect([(await standing()).snapshot.draft, talk().conflictNotice.value]).toMatchObject([
      { theme: 'Crab curry for four', facts: 'With rice' },
      null,
    ])
  },
)

it('takes what is newer, though the phone’s clock was fast when it wrote its copy', async () => {
  const time = Date.now()
  vi.setSystemTime(time + 1_800_000)
  await type({ theme: 'Crab curry for two' })
  vi.setSystemTime(time)
  await typeElsewhere({ theme: 'Crab curry for three' })
  await phone.reload()
  expect([theme(), talk().conflictNotice.value]).toEqual(['Crab curry for three', null])
})

it('takes what is newer, though the talk was saved as an ad, which stays as it is', async () => {
  await type({ theme: 'Crab curry for two' })
  void work().save()
  await phone.pass(2)
  const path = `GET /ads/${work().adId.value}`
  await typeElsewhere({ theme: 'Crab curry for three' })
  await phone.reload()
  await phone.pass(2)
  expect([theme(), (await standing()).snapshot.draft.theme]).toEqual(Array(2).fill('Crab curry for three'))
  expect(savedDraft(await phone.elsewhere<Ad>(path))?.theme).toBe('Crab curry for two')
  await type({ theme: 'Crab curry for four' })
  expect((await standing()).snapshot.draft.theme).toBe('Crab curry for four')
})

it('asks before it gives up words for those of another window, and keeps what is not sent', async () => {
  await typeElsewhere({ theme: 'Crab curry for three' })
  await type({ theme: 'Crab curry for two' })
  expect([theme(), talk().conflictNotice.value]).toEqual([
    'Crab curry for two',
    { latestRevision: (await standing()).revision, syncWriter: 'another phone' },
  ])
  await phone.reload()
  expect([theme(), talk().conflictNotice.value !== null]).toEqual(['Crab curry for two', true])
  Object.assign(work().draft.value, { dialogue: { composer: 'and cheaper' } })
  await talk().resolveConflict()
  expect([theme(), work().draft.value.dialogue?.composer, talk().conflictNotice.value]).toEqual([
    'Crab curry for three',
    'and cheaper',
    null,
  ])
})

const said = (text: string, at = new Date().toISOString()) => ({
  messages: [{ role: 'user' as const, text, at }],
})

it('warns of nothing where the same was said in another window', async () => {
  await typeElsewhere({ theme: 'Crab curry for two', ...said('For two', '2026-01-02T03:04:05.000Z') })
  await type({ theme: 'Crab curry for two', ...said('For two') })
  expect([talk().conflictNotice.value, (await standing()).snapshot.draft]).toEqual([null, work().plain.value])
})

async function generate(): Promise<void> {
  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.pass(14)
}

it('shows the ad that another phone has made of the talk, and makes another of the same words in a new one', async () => {
  await type({ theme: 'Crab curry for two', ...said('For two', '2026-01-02T03:04:05.000Z') })
  await generate()
  const [{ value: adId }, points] = [work().adId, await phone.points()]
  await openOnNextPhone()
  await phone.reload()
  await generate()
  expect([work().adId.value, work().media.value.length, await phone.points()]).toEqual([adId, 1, points])

  await phone.open('/create/ai')
  await type({ theme: 'Crab curry for two', ...said('For two') })
  await openOnNextPhone()
  await generate()
  expect([work().adId.value === adId, await phone.points()]).toEqual([false, points - 10])
})

/** The talk goes on on another phone, and then here, where the app was left as it was. */
async function onNextPhone(act: () => Promise<void>): Promise<void> {
  const [address, kept] = [phone.address(), { ...window.localStorage }]
  await openOnNextPhone()
  await act()
  takePhoneAway()
  for (const [key, value] of Object.entries(kept)) window.localStorage.setItem(key, String(value))
  await phone.open(address)
}

it.each([
  ['the brief that is open here', {}],
  ['what was said there since', { theme: 'Crab curry in red', ...said('In red') }],
])(
  'shows the ad that another phone has made of %s, and makes one more when asked again',
  async (_, changes) => {
    await type({ theme: 'Crab curry for two', ...said('For two') })
    let adId = 0
    await onNextPhone(async () => {
      await type(changes)
      await generate()
      adId = work().adId.value
    })
    const points = await phone.points()
    expect(work().adId.value).toBe(0)
    phone.befall('GET /ads', 'endless')
    await generate()
    expect([work().adId.value, work().media.value.length, await phone.points()]).toEqual([adId, 1, points])
    phone.creator().versions.adjust()
    await generate()
    expect([work().media.value.length, await phone.points()]).toEqual([1, points - 10])
  },
)

it('finds the ad that another phone has made of the talk behind a version that was drawn by hand', async () => {
  await type({ theme: 'Crab curry for two', ...said('For two') })
  await generate()
  const [{ value: adId }, points] = [work().adId, await phone.points()]
  const media = {
    kind: 'image',
    url: 'https://example.com/drawn.png',
    width: 1080,
    height: 1920,
    duration: 0,
  } as const
  const drawn = uploadAdBody({ name: 'By hand', storeId: 11, media, parentAdId: adId, revision: 2 })
  await phone.elsewhere('POST /ads', drawn)
  await openOnNextPhone()
  await generate()
  expect([work().adId.value, await phone.points()]).toEqual([adId, points])
})

it('finds its own ad, too, whose answer got lost, and has nothing unsaved once the order is refused', async () => {
  await type({ theme: 'Crab curry for two', ...said('For two') })
  phone.befall('POST /ads', 'unanswered')
  await generate()
  await phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: 'quota_exceeded' })
  await generate()
  expect([work().adId.value > 0, work().hasUnsaved.value]).toEqual([true, false])
})

it('follows what another phone orders in the talk that is open here', async () => {
  await phone.pass(14)
  const [card] = (await standing()).snapshot.tasks
  if (!card) throw new Error('no card')
  const { id: taskId } = await phone.generateElsewhere(card.adId)
  const names = { localId: 'theirs', messageId: 'theirs', requestId: 'theirs' }
  await typeElsewhere({}, [{ ...card, ...names, taskId, status: 'processing', media: [] }])
  noteComeback()
  await phone.pass(18)
  expect(talk().tasks.value.map(({ status }) => status)).toEqual(['done', 'done'])
})

it('keeps a finished ad on screen until the merchant asks for what was said elsewhere', async () => {
  await generate()
  await typeElsewhere({ theme: 'Crab curry for three' })
  await phone.reload()
  expect([work().media.value.length, talk().conflictNotice.value !== null]).toEqual([1, true])
  await talk().resolveConflict()
  expect([work().media.value.length, theme()]).toEqual([0, 'Crab curry for three'])
})

it('keeps a finished ad on screen when the same was asked for elsewhere in other words', async () => {
  await typeElsewhere(said('In red'))
  await type(said('Red, please'))
  await generate()
  expect([work().media.value.length, talk().conflictNotice.value !== null]).toEqual([1, true])
  await talk().resolveConflict()
  expect([work().media.value.length, talk().conflictNotice.value]).toEqual([1, null])
  expect(work().draft.value.messages).toMatchObject(said('In red', expect.any(String)).messages)
})

it('loses nothing to a full storage', async () => {
  const full = () => {
    throw new Error('full')
  }
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(full)
  await type({ theme: 'Crab curry for two' })
  vi.restoreAllMocks()
  await phone.reload()
  expect([theme(), talk().tasks.value.length, talk().conflictNotice.value]).toEqual([
    'Crab curry for two',
    1,
    null,
  ])
})
