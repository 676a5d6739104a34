import type { Hono } from 'hono'
import { isTemplateKey } from '../../src/templates/catalog/keys'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { mine } from '../core/owner'

/** Takes the key out of the merchant's favourites, wherever it stands, and gives it. */
function takeOut(c: Call): string {
  const key = c.req.param('key')
  if (!isTemplateKey(key)) return refuse(400, 'invalidRequest', { field: 'key' })
  const { state } = c.get('world')
  const { id } = c.get('account')
  state.templateFavorites = state.templateFavorites.filter(
    (favorite) => favorite.accountId !== id || favorite.key !== key,
  )
  return key
}

export function templateFavoriteRoutes(api: Hono<ServiceEnv>): void {
  api.get('/template-favorites', (c) =>
    done(
      c,
      mine(c, c.get('world').state.templateFavorites).map(({ key }) => ({ key })),
    ),
  )
  api.put('/template-favorites/:key', (c) => {
    const key = takeOut(c)
    c.get('world').state.templateFavorites.unshift({ accountId: c.get('account').id, key })
    return done(c)
  })
  api.delete('/template-favorites/:key', (c) => {
    takeOut(c)
    return done(c)
  })
}
