import { vi } from 'vitest'
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, getActivePinia, setActivePinia } from 'pinia'
import { defineComponent, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type RouteRecordRaw } from 'vue-router'
import type { BillingSummary } from '@/billing/records'
import type { Ad } from '@/core/api/adRecord'
import type { PagedList } from '@/core/http/client'
import { connectClient } from '@/core/http/links'
import { useUserStore } from '@/core/stores/user'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { buildAdPayload } from '@/creation/engine/request/adPayload'
import { savedDraft } from '@/creation/engine/session/adCreation'
import { useCreatorDraft, type Creator } from '@/creation/engine/session/useCreatorDraft'
import { useOpenedDraft, type DraftOnPage } from '@/creation/engine/session/useOpenedDraft'
import { aiBrief } from '../testBodies'
import { startService } from '../testCalls'

/**
 * What becomes of a call: it never arrives, its answer does not, it arrives when the phone has given it up, it never ends,
 * or its answer takes a while.
 */
type Mishap = 'lost' | 'unanswered' | 'late' | 'endless' | 'slow'
type Method = CreationDraft['method']

const LATE = 2000

/** A merchant's phone with the creation pages on it, in front of a service of its own. `onDraft` adds to each page. */
export async function startCreatorPhone(
  onDraft: (creator: Creator) => void = () => {},
  otherPages: RouteRecordRaw[] = [],
) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  const { service, call, signIn } = startService()
  await call('POST /service/switches', { feature: 'oneDevice', value: false })
  const session = await signIn()
  const mishaps: { request: string; mishap: Mishap }[] = []
  const sent: string[] = []
  const orders: string[] = []
  const blocks: string[] = []
  let visit = 0
  let underWay = 0
  let late = 0

  const forward = async (address: string, init: RequestInit) => {
    underWay++
    try {
      return await service.request(`http://127.0.0.1:5173${address}`, { ...init, signal: undefined })
    } finally {
      underWay--
    }
  }

  async function fetchFromPage(address: string, init: RequestInit = {}): Promise<Response> {
    const ownVisit = visit
    const request = `${init.method} ${address.replace('/api/v1', '').split('?')[0]}`
    sent.push(request)
    if (request.endsWith('generate')) orders.push(JSON.parse(String(init.body)).requestId)
    const index = mishaps.findIndex((one) => new RegExp(`^${one.request}$`).test(request))
    const [{ mishap } = {}] = index < 0 ? [] : mishaps.splice(index, 1)
    if (mishap === 'late') {
      late++
      setTimeout(() => void forward(address, init).finally(() => late--), LATE)
    }
    const answer = mishap === 'lost' || mishap === 'late' ? null : await forward(address, init)
    const body = await answer?.text()
    if (mishap === 'slow') await new Promise((end) => setTimeout(end, LATE))
    // Nobody hears an answer for a page that was closed.
    if (visit !== ownVisit) return new Promise(() => {})
    if (mishap === 'endless')
      await new Promise((end) => init.signal?.addEventListener('abort', end, { once: true }))
    if ((mishap && mishap !== 'slow') || !answer) throw new TypeError('Failed to fetch')
    return { ok: answer.ok, status: answer.status, text: async () => body } as Response
  }
  vi.stubGlobal('fetch', fetchFromPage)
  connectClient({
    requireAIConsent: () => Promise.resolve(),
    showBillingBlock: (reason) => void blocks.push(reason),
  })

  let wrapper: VueWrapper | undefined
  let router: ReturnType<typeof createRouter>
  let creator: Creator | null = null
  let opened: ReturnType<typeof useOpenedDraft>

  const Form = defineComponent({
    props: { opened: { type: Object, required: true } },
    setup(props) {
      creator = useCreatorDraft(props.opened as DraftOnPage)
      onDraft(creator)
      return () => null
    },
  })
  const pageOf = (method: Method) =>
    defineComponent(() => {
      opened = useOpenedDraft({ method })
      return () => (opened.opened.value ? h(Form, { opened: opened.opened.value }) : null)
    })

  /** Opens the app as a browser does that was given an address. */
  async function open(address: string): Promise<void> {
    setActivePinia(createPinia())
    const user = useUserStore()
    if (!user.token) user.signIn(session)
    router = createRouter({
      history: createMemoryHistory(),
      routes: [
        { path: '/create/template', component: pageOf('template') },
        { path: '/create/ai', component: pageOf('ai') },
        ...otherPages,
        { path: '/:other*', component: { render: () => null } },
      ],
    })
    await router.push(address)
    wrapper = mount(RouterView, { global: { plugins: [router] } })
    await settle()
  }

  /** The page is gone from one moment to the next, with whatever it was waiting for, and the app opens again. */
  async function reload(address = router.currentRoute.value.fullPath): Promise<void> {
    // What has been heard is also dealt with.
    await new Promise((resolve) => setImmediate(resolve))
    visit++
    window.dispatchEvent(new Event('pagehide'))
    const storages = [window.sessionStorage, window.localStorage]
    const kept = storages.map((storage) => Object.entries({ ...storage }))
    wrapper?.unmount()
    // Whatever the page began no longer goes on.
    useUserStore().logout()
    for (const [index, storage] of storages.entries()) {
      storage.clear()
      for (const [key, value] of kept[index] ?? []) storage.setItem(key, String(value))
    }
    await open(address)
  }

  /** Opens a second window beside the first, for as long as something is done in it. */
  async function besides(address: string, act: (other: Creator) => Promise<void>): Promise<void> {
    const first = { wrapper, router, creator, opened }
    const pinia = getActivePinia()
    const kept = Object.keys({ ...window.sessionStorage })
    await open(address)
    if (creator && opened.stage.value === 'open') await act(creator)
    wrapper?.unmount()
    ;({ wrapper, router, creator, opened } = first)
    setActivePinia(pinia)
    for (const key of Object.keys({ ...window.sessionStorage }))
      if (!kept.includes(key)) window.sessionStorage.removeItem(key)
  }

  /** Lets everything happen that needs no time. */
  async function settle(): Promise<void> {
    for (let quiet = 0; quiet < 5; quiet = underWay ? 0 : quiet + 1) {
      await vi.advanceTimersByTimeAsync(1)
      await flushPromises()
      await new Promise((resolve) => setImmediate(resolve))
    }
  }

  /** Time passes on the phone and at the service alike. */
  async function pass(seconds: number): Promise<void> {
    for (let second = 0; second < seconds; second++) {
      await vi.advanceTimersByTimeAsync(1000)
      await settle()
    }
  }

  let { accessToken } = session
  async function ask<T>(request: string, body?: unknown): Promise<T> {
    const answer = await call<T>(request, body, accessToken)
    if (answer.code !== 401) return answer.data
    ;({ accessToken } = await signIn())
    return ask(request, body)
  }

  return {
    open,
    close() {
      wrapper?.unmount()
      vi.useRealTimers()
    },
    reload,
    besides,
    settle,
    pass,
    sent,
    /** The ids of all that was ordered. */
    orders,
    blocks,
    /** Of the next such call. */
    befall: (request: string, mishap: Mishap) => void mishaps.push({ request, mishap }),
    /** A first save has had no answer, so that its ad may stand. */
    mayHaveAd: () =>
      Object.keys({ ...window.localStorage }).some((key) => key.startsWith('creator-first-save')),
    /** Something that was given up is still on its way to the service. */
    isHeardLate: () => late > 0,
    /** No call goes wrong any more. */
    calm: () => void mishaps.splice(0),
    /** What somebody does on another phone. */
    elsewhere: ask,
    generateElsewhere: (adId: number) =>
      ask<{ id: number }>(`POST /ads/${adId}/generate?aiConsent=1`, aiBrief({ overlayText: 'Crab' })),
    go: (to: string) => {
      void router.push(to)
      return settle()
    },
    back: () => {
      router.back()
      return settle()
    },
    address: () => router.currentRoute.value.fullPath,
    stage: () => opened.stage.value,
    failure: () => opened.failure.value,
    earlier: () => opened.opened.value?.earlier,
    creator: () => {
      if (!creator || opened.stage.value !== 'open')
        throw new Error(`no draft is open: ${opened.stage.value}`)
      return creator
    },
    ads: async () => (await ask<PagedList<Ad>>('GET /ads?pageSize=200')).list,
    points: async () => (await ask<BillingSummary>('GET /billing/summary')).pointsAvailable ?? 0,
  }
}

export type CreatorPhone = Awaited<ReturnType<typeof startCreatorPhone>>

/** A colleague changes a draft on another phone. */
export async function saveElsewhere(
  phone: CreatorPhone,
  ad: Ad,
  changes: Partial<CreationDraft>,
): Promise<void> {
  const draft = savedDraft(ad)
  if (!draft) throw new Error('no draft')
  await phone.elsewhere(`PUT /ads/${ad.id}`, buildAdPayload({ ...draft, ...changes }, undefined))
}
