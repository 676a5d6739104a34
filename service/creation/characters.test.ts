import { afterEach, beforeEach, expect, it } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { useCharacterDraft } from '@/characters/create/useCharacterDraft'
import { useCharacterImport } from '@/characters/create/useCharacterImport'
import { useCharacterOrders } from '@/characters/create/useCharacterOrders'
import { useMaking } from '@/characters/create/useMaking'
import type { CharacterLibrary } from '@/core/api/characters'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

const PRICE = 10
const GENERATE = 'POST /ads/\\d+/generate'
const LOOK = 'GET /ads/\\d+/active-generation'

let phone: CreatorPhone
let page: ReturnType<typeof openPage>
let saved: number[]
let before: { points: number; characters: number }

function openPage() {
  const { draft } = useCharacterDraft()
  const orders = useCharacterOrders()
  return { draft, orders, imported: useCharacterImport(), ...useMaking(draft, (id) => void saved.push(id)) }
}
const component = defineComponent(() => {
  page = openPage()
  return () => null
})

const characters = async () => (await phone.elsewhere<CharacterLibrary>('GET /characters')).personal

async function write(prompt: string): Promise<void> {
  Object.assign(page.draft, { step: 2, prompt })
  await nextTick()
}
function submit(): Promise<void> {
  const { draft, orders } = page
  void orders.submit({ ...draft, name: 'Cook' })
  return phone.settle()
}
/** The app is opened at the page, as after its tab was closed. */
async function openAnew(): Promise<void> {
  sessionStorage.clear()
  await phone.reload()
}

let tests = 0
/** The app remembers which tasks it has saved, and each test's service begins with the same ids. */
async function useFreshIds(): Promise<void> {
  const character = { url: 'https://media.example.com/cook.png' }
  for (let id = 0; id < 20 * tests; id++) await phone.elsewhere('POST /favorite-characters', character)
  tests++
}

beforeEach(async () => {
  saved = []
  phone = await startCreatorPhone(undefined, [{ path: '/characters/create', component }])
  await useFreshIds()
  await phone.open('/characters/create')
  before = { points: await phone.points(), characters: (await characters()).length }
  await write('A cook')
})
afterEach(() => phone.close())

async function expectMade(count: number): Promise<void> {
  const made = (await characters()).length - before.characters
  expect({ made, paid: before.points - (await phone.points()) }).toEqual({ made: count, paid: count * PRICE })
}

it.each<[string, () => Promise<void>]>([
  ['who stays', submit],
  [
    'who taps twice, leaves and is back at once',
    async () => {
      const { draft, orders } = page
      for (const _ of ['first tap', 'second tap']) void orders.submit({ ...draft, name: 'Cook' })
      await phone.go('/home')
      await phone.back()
    },
  ],
  [
    'whose first answer was lost on its way',
    async () => {
      phone.befall(GENERATE, 'unanswered')
      await submit()
    },
  ],
  [
    'whose first order was heard late',
    async () => {
      phone.befall(GENERATE, 'late')
      await submit()
      await phone.pass(5)
    },
  ],
  [
    'whose first order never arrived, and who tries again',
    async () => {
      phone.befall(GENERATE, 'lost')
      await submit()
      await phone.pass(4)
      expect(page.orders).toMatchObject({ isSubmitting: false, problem: 'common.unconfirmed' })
      await submit()
    },
  ],
  [
    'who closes the app before the answer comes',
    async () => {
      phone.befall(GENERATE, 'endless')
      await submit()
      await openAnew()
    },
  ],
])('makes and charges one character for a merchant %s', async (_, order) => {
  await order()
  expect(page.job.value).toMatchObject({ prompt: 'A cook' })
  await phone.pass(12)
  expect(saved).toEqual([(await characters())[0]?.id])
  await expectMade(1)
  await phone.reload()
  expect([page.job.value, page.draft.prompt]).toEqual([null, ''])
})

it('keeps a second draft while the first is made, and after it', async () => {
  await submit()
  await phone.reload()
  page.backToDraft()
  await write('A waiter')
  await submit()
  expect(page.otherJob.value).toMatchObject({ prompt: 'A cook' })
  expect(page.showOther()).toBe(true)
  await phone.go('/home')
  await phone.back()
  expect([page.job.value?.prompt, page.hasOtherDraft.value]).toEqual(['A cook', true])
  await phone.pass(12)
  await expectMade(1)
  await phone.reload()
  expect([page.job.value, page.draft.prompt]).toEqual([null, 'A waiter'])
})

it('finds what a lost answer was about before it sends a changed draft', async () => {
  phone.befall(GENERATE, 'unanswered')
  for (const _ of ['first look', 'second look']) phone.befall(LOOK, 'lost')
  await submit()
  await phone.pass(4)
  expect(page.job.value).toBeNull()
  await write('A waiter')
  await submit()
  expect([page.otherJob.value?.prompt, page.draft.prompt]).toEqual(['A cook', 'A waiter'])
  page.showOther()
  await phone.pass(12)
  await phone.reload()
  await submit()
  await phone.pass(12)
  await expectMade(2)
})

it('keeps to the character that another window has ordered since', async () => {
  phone.befall(GENERATE, 'unanswered')
  for (const _ of ['first look', 'second look']) phone.befall(LOOK, 'lost')
  await submit()
  await phone.pass(4)
  expect(page.job.value).toBeNull()
  const waiter = { taskId: 7, adId: 7, startedAt: 1, prompt: 'A waiter' }
  localStorage.removeItem('tarvo-character-order-v1:1')
  localStorage.setItem('tarvo-character-job-v1:1', JSON.stringify(waiter))
  await submit()
  expect([page.otherJob.value?.prompt, page.draft.prompt]).toEqual(['A waiter', 'A cook'])
})

it('forgets an order that never arrived, with its ad, and none of its words', async () => {
  for (const call of [GENERATE, LOOK, LOOK]) phone.befall(call, 'lost')
  await submit()
  await phone.pass(4)
  const { adId } = JSON.parse(localStorage.getItem('tarvo-character-order-v1:1') ?? '')
  await write('A waiter')
  await submit()
  expect(page.orders.problem).toBe('common.unconfirmed')
  await expectMade(0)
  await phone.elsewhere(`DELETE /ads/${adId}`)
  await phone.pass(65)
  await openAnew()
  expect(page.draft.prompt).toBe('A cook')
  await write('A waiter')
  await submit()
  await phone.pass(12)
  expect((await characters())[0]).toMatchObject({ description: 'A waiter' })
  await expectMade(1)
})

it('gives the words back when the generation fails', async () => {
  await write('A cook, fail: HTTP 429')
  await submit()
  await phone.pass(8)
  expect(page.state.value).toBe('failed')
  page.backToDraft()
  expect(page.draft).toMatchObject({ step: 2, prompt: 'A cook, fail: HTTP 429' })
  await write('A cook')
  await submit()
  await phone.pass(12)
  await expectMade(1)
})

it.each(['unanswered', 'late', 'lost'] as const)(
  'imports a picture once when the first answer is %s',
  async (mishap) => {
    phone.befall('POST /favorite-characters', mishap)
    const { url, name, save } = page.imported
    url.value = 'https://media.example.com/waiter.png'
    name.value = ' Waiter '
    for (let tries = 0; tries < 2 && url.value; tries++) {
      void save().then((id) => id && (url.value = ''))
      await phone.pass(5)
    }
    expect(url.value).toBe('')
    const made = (await characters()).slice(0, -before.characters)
    expect(made.map((character) => character.name)).toEqual(['Waiter'])
  },
)
