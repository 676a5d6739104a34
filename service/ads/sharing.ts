import { createHash } from 'node:crypto'
import type { Hono } from 'hono'
import type { LocaleCode } from '@/core/messages/catalog'
import type { RenderedFile, ShareFile, ShareItem, ShareItems, SharePoster } from '@/sharing/records'
import { done, localeOf, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import { language, oneOf, text } from '../core/checks'
import { readQuery } from '../core/query'
import type { World } from '../core/world'
import { SHARE_POSTER } from '../media/artwork/sharing'
import { openMedium } from '../media/mediaBytes'
import type { Medium } from '../media/records'
import { templatesByKey } from '../templates/byKey'
import type { Shape } from '../templates/records'
import { sampleUrl, templateMedium } from '../templates/samples'
import { keptAds, NOT_LISTED, ownAd } from './kept'
import type { Ad } from './records'
import { adOf } from './work'

const hash = (value: unknown) => createHash('sha256').update(JSON.stringify(value)).digest('hex').slice(0, 20)

const MADE_WITH: Readonly<Record<LocaleCode, string>> = {
  'zh-HK': '用 Sovella 製作',
  'zh-CN': '用 Sovella 制作',
  'en-US': 'Made with Sovella',
  ar: 'صُمّم باستخدام Sovella',
}

/** The same file always has the same address. */
function rendered(world: World, medium: Medium): RenderedFile {
  const name = `share-${hash(medium)}.png`
  world.state.media[name] = medium
  return { url: MEDIA + name, mime: 'image/png', sha256: '' }
}

/** Only the newest version of a work goes out, and only with something to show. */
function sharedAd(c: Call): Ad {
  const world = c.get('world')
  const ad = ownAd(c)
  const change = (reason: string) => refuse(409, 'invalidRequest', { reason })
  if (NOT_LISTED.includes(ad.adType)) change('work_not_shareable')
  if (keptAds(world.state).some((other) => other.workId === ad.workId && other.versionNo > ad.versionNo)) {
    change('not_latest_version')
  }
  if (!adOf(world, ad).assets?.length) change('no_media')
  return ad
}

async function itemsOf(world: World, ad: Ad): Promise<ShareItems> {
  const media = (adOf(world, ad).assets ?? []).map(async ({ type, url }, index): Promise<ShareItem> => {
    if (type !== 'video') return { index, type: 'image', url, mime: 'image/png', size: -1 }
    const film = await openMedium(world, url.slice(MEDIA.length))
    return { index, type: 'video', url, mime: film?.type ?? '', size: film?.bytes.length ?? -1 }
  })
  const items = await Promise.all(media)
  const isFromAI = ad.adType === 'classic' || ad.adType === 'template_image'
  return { version: hash(items), attribution: isFromAI ? 'ai' : 'app', items }
}

interface FileQuery {
  version: string
  index: string
  kind: 'watermark' | 'poster'
  lang?: LocaleCode
}

const fileQuery = { version: text(), index: text(), kind: oneOf('watermark', 'poster') }

interface PosterQuery {
  orientation: Shape
  lang?: LocaleCode
}

export function sharingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ads/:id{[0-9]+}/share-items', async (c) => done(c, await itemsOf(c.get('world'), sharedAd(c))))

  api.get('/ads/:id{[0-9]+}/share-file', async (c) => {
    const world = c.get('world')
    const query = readQuery<FileQuery>(c, fileQuery, { lang: language })
    const ad = sharedAd(c)
    const { version, items } = await itemsOf(world, ad)
    const item = items[Number(query.index)]
    if (!item || query.version !== version) {
      return refuse(409, 'invalidRequest', { reason: 'version_changed' })
    }
    const of = item.url.slice(MEDIA.length)
    if (query.kind === 'poster') {
      const line = MADE_WITH[query.lang ?? localeOf(c)]
      const file = rendered(world, { kind: 'sharePoster', of, title: ad.name, line })
      return done(c, { file: { ...file, ...SHARE_POSTER } } satisfies ShareFile)
    }
    const answer: ShareFile =
      item.type === 'image'
        ? { file: rendered(world, { kind: 'marked', of }) }
        : { file: null, reason: 'source_unusable' }
    return done(c, answer)
  })

  api.get('/template-share-posters/:key', (c) => {
    const world = c.get('world')
    const needed = { orientation: oneOf('vertical', 'horizontal') }
    const { orientation, lang: locale = localeOf(c) } = readQuery<PosterQuery>(c, needed, { lang: language })
    const key = c.req.param('key')
    const template = templatesByKey.get(key)
    if (!template) return refuse(404, 'notFound', { reason: 'template_unavailable' })
    const url = sampleUrl(template.kind, template.id, orientation, { locale, currency: 'HKD' })
    const of = url.slice(MEDIA.length)
    const link = `${new URL(c.req.url).origin}/templates/${key}`
    if (!templateMedium(of)) return done(c, { link, poster: null, reason: 'no_cover' } satisfies SharePoster)
    const title = template.name?.[locale] ?? ''
    const file = rendered(world, { kind: 'sharePoster', of, title, line: MADE_WITH[locale] })
    return done(c, { link, poster: { ...file, ...SHARE_POSTER } } satisfies SharePoster)
  })
}
