import type { Hono } from 'hono'
import type { Store as ListedStore } from '@/core/api/stores'
import { keptAds, NOT_LISTED } from '../ads/kept'
import { done, donePage, refuse, without, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import { mine, own } from '../core/owner'
import type { State } from '../core/state'
import { nextId, type World } from '../core/world'
import { displayOf } from '../displays/displays'
import type { Store } from './records'

const LIMITS = { name: 40, address: 100, intro: 300 } as const

function storeOf(world: World, store: Store): ListedStore {
  const displays = world.state.displays.filter(({ storeId }) => storeId === store.id)
  return { ...without(store, 'accountId'), devices: displays.map((display) => displayOf(world, display)) }
}

/** A text that was longer than allowed all along may stay as it is. */
function readText(body: Fields, field: keyof typeof LIMITS, before = ''): string {
  const text = body.text(field, { max: 2000 }).trim()
  if (text !== before && [...text].length > LIMITS[field]) refuse(400, 'invalidRequest', { field })
  return text
}

function readStore(body: Fields, before?: Store): Partial<Store> {
  const changes: Partial<Store> = {}
  for (const field of ['name', 'address', 'intro'] as const) {
    if (body.has(field)) changes[field] = readText(body, field, before?.[field])
  }
  if (body.has('industry')) changes.industry = body.text('industry', { min: 1, max: 40 })
  if (body.has('logoUrl')) changes.logoUrl = body.text('logoUrl', { max: 2000 })
  if (body.has('images')) changes.images = body.texts('images')
  if (!(changes.name ?? before?.name)) refuse(400, 'invalidRequest', { field: 'name' })
  return changes
}

/** A merchant counts works: neither their versions nor what the service keeps for itself. */
function worksIn(state: State, { id }: Store): number {
  const works = keptAds(state).filter(({ storeId, adType }) => storeId === id && !NOT_LISTED.includes(adType))
  return new Set(works.map(({ workId }) => workId)).size
}

export function storeRoutes(api: Hono<ServiceEnv>): void {
  api.get('/stores', (c) => {
    const world = c.get('world')
    return donePage(c, mine(c, world.state.stores), (store) => storeOf(world, store))
  })

  api.post('/stores', async (c) => {
    const world = c.get('world')
    const store: Store = {
      id: nextId(world),
      accountId: c.get('account').id,
      name: '',
      industry: 'other',
      address: '',
      intro: '',
      logoUrl: '',
      images: [],
      ...readStore(await readBody(c)),
    }
    world.state.stores.unshift(store)
    return done(c, storeOf(world, store))
  })

  api.put('/stores/:id', async (c) => {
    const world = c.get('world')
    const store = own(c, world.state.stores, c.req.param('id'))
    return done(c, storeOf(world, Object.assign(store, readStore(await readBody(c), store))))
  })

  api.delete('/stores/:id', (c) => {
    const { state } = c.get('world')
    const store = own(c, state.stores, c.req.param('id'))
    const devices = state.displays.filter(({ storeId }) => storeId === store.id).length
    if (devices > 0) refuse(409, 'storeInUse', { reason: 'devices', devices })
    const products = state.products.filter(({ storeId }) => storeId === store.id).length
    const ads = worksIn(state, store)
    if (ads + products > 0) refuse(409, 'storeInUse', { reason: 'content', ads, products })
    state.stores = state.stores.filter((other) => other !== store)
    state.productCategories = state.productCategories.filter(({ storeId }) => storeId !== store.id)
    return done(c)
  })
}
