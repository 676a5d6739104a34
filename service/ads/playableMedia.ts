import type { Hono } from 'hono'
import { done, MEDIA, type ServiceEnv } from '../core/answers'
import { fieldsOf } from '../core/body'
import type { World } from '../core/world'
import { postersOf, readGenerationBrief } from './briefs'
import { ownAd } from './kept'
import type { Ad } from './records'
import { adOf } from './work'

/** A work of an earlier release has products and no picture; its picture is drawn when somebody wants to play it. */
function drawnPicture(world: World, ad: Ad): string | null {
  const content = fieldsOf(ad.contentData)
  const [poster] = postersOf(readGenerationBrief(ad, content), ad, ad.id)
  if (!content.records('products').length || !poster) return null
  const name = `drawn-${ad.id}.png`
  world.state.media[name] = { kind: 'poster', poster }
  return MEDIA + name
}

/** What a display can play of a work. */
export function playableMediaOf(world: World, ad: Ad) {
  const media = (adOf(world, ad).assets ?? []).map(({ type, url, duration = 0 }) => ({ type, url, duration }))
  const picture = media.length ? null : drawnPicture(world, ad)
  return picture ? [{ type: 'image', url: picture, duration: 0 }] : media
}

export function playableMediaRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ads/:id{[0-9]+}/playable-media', (c) => {
    const world = c.get('world')
    return done(c, { media: playableMediaOf(world, ownAd(c)) })
  })
}
