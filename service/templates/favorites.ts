import type { Hono } from 'hono'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { mine } from '../core/owner'
import { templatesByKey } from './byKey'

export function templateFavoriteRoutes(api: Hono<ServiceEnv>): void {
  /** The merchant's favourites without one of them, and those of everybody else. */
  const others = (c: Call, key: string) => {
    const { id } = c.get('account')
    return c
      .get('world')
      .state.templateFavorites.filter((favorite) => favorite.accountId !== id || favorite.key !== key)
  }

  api.get('/template-favorites', (c) => {
    const favorites = mine(c, c.get('world').state.templateFavorites)
    return done(
      c,
      favorites.map(({ key }) => ({ key })),
    )
  })
  api.put('/template-favorites/:key', (c) => {
    const key = c.req.param('key')
    if (!templatesByKey.has(key)) refuse(404, 'notFound', { reason: 'template_unavailable' })
    c.get('world').state.templateFavorites = [{ accountId: c.get('account').id, key }, ...others(c, key)]
    return done(c)
  })
  api.delete('/template-favorites/:key', (c) => {
    c.get('world').state.templateFavorites = others(c, c.req.param('key'))
    return done(c)
  })
}
