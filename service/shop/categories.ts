import type { Hono } from 'hono'
import { done, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record, trimmed, whole } from '../core/checks'
import { own } from '../core/owner'
import { nextId } from '../core/world'
import type { ProductCategory } from './records'

const shown = (category: ProductCategory) => without(category, 'accountId')

type Named = Pick<ProductCategory, 'name' | 'sortOrder'>

/** Two names are the same in whatever width and case they were typed. */
const folded = (name: string) =>
  name
    .replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replaceAll('\u3000', ' ')
    .toLowerCase()

export function categoryRoutes(api: Hono<ServiceEnv>): void {
  const findStore = (c: Call) => own(c, c.get('world').state.stores, c.req.param('id'))
  const find = (c: Call) => own(c, c.get('world').state.productCategories, c.req.param('id'))
  const ofStore = (c: Call, storeId: number) =>
    c.get('world').state.productCategories.filter((category) => category.storeId === storeId)

  function refuseDouble(c: Call, name: string, storeId: number, ownId = 0): void {
    const isSame = (other: ProductCategory) => folded(other.name) === folded(name)
    if (ofStore(c, storeId).some((other) => other.id !== ownId && isSame(other))) {
      refuse(409, 'categoryTaken', { reason: 'category_taken' })
    }
  }

  api.get('/stores/:id/categories', (c) => done(c, ofStore(c, findStore(c).id).map(shown)))

  api.post('/stores/:id/categories', async (c) => {
    const world = c.get('world')
    const { id: storeId, accountId } = findStore(c)
    const { name } = (await readBody(c)).as<{ name: string }>(record({ name: trimmed(24) }))
    refuseDouble(c, name, storeId)
    const sortOrder = Math.max(0, ...ofStore(c, storeId).map((category) => category.sortOrder)) + 1
    const category: ProductCategory = { id: nextId(world), accountId, storeId, name, sortOrder }
    world.state.productCategories.push(category)
    return done(c, shown(category))
  })

  api.put('/categories/:id', async (c) => {
    const body = await readBody(c)
    const category = find(c)
    const changes = body.as<Named>(record({ name: trimmed(24), sortOrder: whole() }))
    refuseDouble(c, changes.name, category.storeId, category.id)
    Object.assign(category, changes)
    return done(c, shown(category))
  })

  api.delete('/categories/:id', (c) => {
    const { state } = c.get('world')
    const category = find(c)
    if (state.products.some(({ categoryId }) => categoryId === category.id)) {
      refuse(409, 'categoryInUse', { reason: 'category_in_use' })
    }
    state.productCategories = state.productCategories.filter((other) => other !== category)
    return done(c)
  })
}
