import type { Hono } from 'hono'
import type { Store as ListedStore } from '@/core/api/stores'
import { NOT_LISTED } from '../ads/kept'
import { done, donePage, refuse, without, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { address, addressOrNone, anyOf, listOf, oneOf, record, trimmed, type Check } from '../core/checks'
import { mine, own } from '../core/owner'
import { readQuery } from '../core/query'
import type { State } from '../core/state'
import { nextId, type World } from '../core/world'
import { displayOf } from '../displays/displays'
import type { Store } from './records'

function storeOf(world: World, store: Store): ListedStore {
  const displays = world.state.displays.filter(({ storeId }) => storeId === store.id)
  return { ...without(store, 'accountId'), devices: displays.map((display) => displayOf(world, display)) }
}

const pictures = { logoUrl: addressOrNone, images: listOf(address) }

/** What an older store has may stay as it is, even where it is too long by now or no longer offered. */
function storeFields(before?: Store) {
  const orAsBefore = (field: 'name' | 'industry' | 'address' | 'intro', check: Check) =>
    before ? anyOf(check, oneOf(before[field])) : check
  return {
    name: orAsBefore('name', trimmed(40)),
    industry: orAsBefore('industry', oneOf('food', 'retail', 'service', 'other')),
    address: orAsBefore('address', trimmed(100, 0)),
    intro: orAsBefore('intro', trimmed(300, 0)),
  }
}

/** A merchant counts works: neither their versions nor what the service keeps for itself, but what is in the bin. */
function worksIn({ ads }: State, { id }: Store): number {
  const works = ads.filter(({ storeId, adType }) => storeId === id && !NOT_LISTED.includes(adType))
  return new Set(works.map(({ workId }) => workId)).size
}

export function storeRoutes(api: Hono<ServiceEnv>): void {
  api.get('/stores', (c) => {
    const world = c.get('world')
    readQuery(c, {})
    return donePage(c, mine(c, world.state.stores), (store) => storeOf(world, store))
  })

  api.post('/stores', async (c) => {
    const world = c.get('world')
    const store: Store = {
      ...(await readBody(c)).as<Omit<Store, 'id' | 'accountId'>>(record({ ...storeFields(), ...pictures })),
      id: nextId(world),
      accountId: c.get('account').id,
    }
    world.state.stores.unshift(store)
    return done(c, storeOf(world, store))
  })

  api.put('/stores/:id', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const store = own(c, world.state.stores, c.req.param('id'))
    const changes = body.as<Partial<Store>>(record(storeFields(store), pictures))
    return done(c, storeOf(world, Object.assign(store, changes)))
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
