import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Character } from '@/core/api/characters'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { saveCharacterJob, type CharacterJob } from '@/generation/characterJob'
import { characterKey } from './characterRefs'
import CharacterLibraryPage from './library/CharacterLibraryPage.vue'
import IpStudioPage from './studio/IpStudioPage.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void signInAs(1))
afterEach(() => void vi.useRealTimers())

const lost = new ApiError('', { isTransportError: true })
const gone = new ApiError('', { code: 404 })

const character = (key: string, available = true): Character => {
  const [source, id] = key.split(':')
  return {
    source: source as Character['source'],
    id: Number(id),
    name: key,
    url: `/${key}.png`,
    available,
    isDefault: false,
  }
}

/** A service with these characters, the first of which is everybody's default. */
function serve(...characters: Character[]) {
  const service = { characters, chosen: '', task: 'processing', failure: undefined as ApiError | undefined }
  const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
  const known = (key: string) => service.characters.find((one) => characterKey(one) === key)
  vi.spyOn(apiClient, 'get').mockImplementation(async (path: string) => {
    if (service.failure) throw service.failure
    if (path.startsWith('/ads/tasks'))
      return answer({ id: 5, status: service.task, resultData: { imageUrls: ['/new.png'] } })
    const first = known(service.chosen) ?? service.characters[0]
    const all = service.characters.map((one) => ({ ...one, isDefault: one === first }))
    const of = (kind: string) => all.filter(({ source }) => source === kind)
    return answer({ official: of('official'), personal: of('personal'), default: first })
  })
  vi.spyOn(apiClient, 'post').mockImplementation(async (_path, made) => {
    service.characters.push({ ...character('personal:9'), ...(made as object) })
    return answer({ id: 9 })
  })
  vi.spyOn(apiClient, 'delete').mockImplementation(async (path: string) => {
    const key = `personal:${path.split('/').at(-1)}`
    if (!known(key)) throw gone
    service.characters = service.characters.filter((one) => characterKey(one) !== key)
    return answer(null)
  })
  return service
}

type Service = ReturnType<typeof serve>

async function open(address: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/characters', component: CharacterLibraryPage },
      { path: '/ip-studio', component: IpStudioPage },
      { path: '/:other(.*)', component: { render: () => null } },
    ],
  })
  await router.push(address)
  const page = mount(RouterView, { attachTo: document.body, global: { plugins: [router, messageCatalog] } })
  /** The address follows in a turn of its own. */
  async function settle(): Promise<void> {
    if (vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(20)
    else await new Promise((done) => setTimeout(done, 20))
    await flushPromises()
  }
  await settle()
  return {
    page,
    settle,
    address: () => router.currentRoute.value.fullPath,
    chosen: () => page.findAll('.face[aria-pressed=true] [dir=auto]')[0]?.text() ?? '',
  }
}

const cast = [character('official:1'), character('official:2', false), character('personal:2')]

it.each([
  ['/characters', 'official:1', 'selected=official:1'],
  ['/characters?selected=personal:2', 'personal:2', 'selected=personal:2'],
  ['/characters?selected=official:2', 'official:2', 'selected=official:2'],
  ['/characters?selected=personal:8', 'official:1', 'selected=official:1'],
  ['/characters?filter=mine', '', 'filter=mine&selected=official:1'],
  ['/ip-studio', 'official:1', 'character=official:1'],
  ['/ip-studio?character=personal:2&filter=personal', 'personal:2', 'character=personal:2&filter=mine'],
  // Nobody takes the place of whoever has gone.
  ['/ip-studio?character=official:2', '', 'character=official:2'],
  ['/ip-studio?character=personal:8', '', 'character=personal:8'],
])('opened at %s, "%s" is the chosen one in sight', async (opened, name, query) => {
  serve(...cast)
  const { chosen, address, page } = await open(opened)
  expect([chosen(), address().split('?')[1]]).toEqual([name, query])
  const isGone = opened.startsWith('/ip') && !name
  expect(page.text().includes(t('characters.studioRemoved'))).toBe(isGone)
})

const FROM = '/ip-studio?storeId=3&flow=f1&character=personal:2&filter=mine'
const TO = '/create/ai?storeId=3&flow=f1&characterSource=personal&characterId=2'
it.each([
  ['leads on with the star', () => {}, TO],
  ['leads on without a signal', (service: Service) => (service.failure = lost), TO],
  ['stays when the star has gone meanwhile', (service: Service) => service.characters.pop(), FROM],
])('the way to a new ad %s', async (_, change, place) => {
  const service = serve(...cast)
  const { page, settle, address } = await open(FROM)
  change(service)
  await page.get('footer button').trigger('click')
  await settle()
  expect(address()).toBe(place)
})

it.each([
  ['by this phone', () => {}],
  ['by another phone before', (service: Service) => service.characters.pop()],
])('a character that was deleted %s is gone, and the default one is chosen', async (_, change) => {
  const service = serve(...cast)
  const { page, settle, chosen } = await open('/characters?selected=personal:2')
  change(service)
  await page.get(`[aria-label="${t('characters.deleteNamed', { name: 'personal:2' })}"]`).trigger('click')
  await settle()
  const questions = document.querySelectorAll<HTMLElement>('[data-confirm-action]')
  questions[questions.length - 1]?.click()
  await settle()
  expect([chosen(), page.findAll('.face').length]).toEqual(['official:1', 2])
})

const job: CharacterJob = {
  taskId: 5,
  adId: 4,
  startedAt: 0,
  name: 'New',
  style: '',
  prompt: '',
  photos: [],
  official: null,
}
it('follows a character that is being made until it stands among the others', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  saveCharacterJob(1, job)
  const service = serve(...cast)
  const { page, settle, chosen } = await open('/characters')
  expect(page.text()).toContain(t('characters.jobPending'))
  service.task = 'done'
  await vi.advanceTimersByTimeAsync(4300)
  await settle()
  expect(page.text()).not.toContain(t('characters.jobPending'))
  expect(chosen()).toBe('New')
})

it('says so when it could not be made', async () => {
  saveCharacterJob(1, { ...job, taskId: 6 })
  serve(...cast).task = 'failed'
  expect((await open('/characters')).page.text()).toContain(t('charCreate.jobFailed'))
})
