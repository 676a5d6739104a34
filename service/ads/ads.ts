import type { Hono } from 'hono'
import type { Ad as ListedAd } from '@/core/api/adRecord'
import { done, donePage, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody, type Fields } from '../core/body'
import { oneOf, trimmed } from '../core/checks'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { nextId, now, type World } from '../core/world'
import { newAd, savedAd, type AdPayload, type NewAd } from './adChecks'
import { keptAds, newestVersions, NOT_LISTED, ownAd } from './kept'
import type { Ad } from './records'
import { liveUsesOf, playbackOf, schedulesOf, versionsOf } from './usage'
import { adOf } from './work'

/** A work with where it plays. It is a draft until a display is to show it. */
function libraryAdOf(world: World, ad: Ad): ListedAd {
  const playback = ad.isListedOnly ? undefined : playbackOf(world, ad)
  const [publishedAt] = (playback?.tasks ?? []).flatMap(({ delivery }) => delivery?.acceptedAt ?? []).sort()
  return {
    ...adOf(world, ad),
    ...(ad.status === 'draft' && publishedAt && { status: 'published', publishedAt }),
    playback,
    schedules: schedulesOf(world, ad),
  }
}

/** An ad names all that it is made with; what an earlier save named besides is gone. */
function readAd(c: Call, sent: AdPayload) {
  const { storeId = 0 } = sent
  if (storeId) own(c, c.get('world').state.stores, storeId)
  const noTemplate = { templateId: 0, templateKey: '', templateRevision: 0, templateData: undefined }
  return { ...noTemplate, ...sent, storeId }
}

/** The ad that a new one is a version of: an upload names it beside its content, a creation within. */
function readParent(c: Call, body: Fields): Ad | undefined {
  const content = body.record('contentData')
  const [parentId] = [body, content.record('creation'), content.record('creationUpload')]
    .map((record) => Number(record.raw('parentAdId')))
    .filter((id) => id > 0)
  return parentId ? ownAd(c, parentId) : undefined
}

interface AdQuery {
  storeId?: string
  unassigned?: '1'
  keyword?: string
  source?: 'ai'
}

const adQuery = { storeId: idText, unassigned: oneOf('1'), keyword: trimmed(), source: oneOf('ai') }

/** What is older than its store belongs to none, and to the store all the same while its displays play it. */
function isOfStore(world: World, ad: Ad, { storeId, unassigned }: AdQuery): boolean {
  if (!storeId || ad.storeId === Number(storeId)) return true
  const isPlayedThere = () =>
    liveUsesOf(world, ad, versionsOf(world, ad)).some(({ display }) => display.storeId === Number(storeId))
  return ad.storeId === 0 && (unassigned === '1' || isPlayedThere())
}

function isListed(world: World, ad: Ad, query: AdQuery): boolean {
  const { keyword = '', source } = query
  const isFromAI = ad.adType === 'classic' || ad.adType === 'template_image'
  return (
    !NOT_LISTED.includes(ad.adType) &&
    (source !== 'ai' || isFromAI) &&
    ad.name.toLowerCase().includes(keyword.toLowerCase()) &&
    isOfStore(world, ad, query)
  )
}

export function adRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ads', (c) => {
    const world = c.get('world')
    const query = readQuery<AdQuery>(c, {}, adQuery)
    const listed = newestVersions(mine(c, keptAds(world.state)))
      .filter((ad) => isListed(world, ad, query))
      .sort((a, b) => b.updatedAt - a.updatedAt)
    return donePage(c, listed, (ad) => libraryAdOf(world, ad))
  })

  api.post('/ads', async (c) => {
    const world = c.get('world')
    const { ads } = world.state
    const body = await readBody(c)
    const { requestId = '', parentAdId: _, ...sent } = body.as<NewAd>(newAd)
    const accountId = c.get('account').id
    const known = mine(c, ads).find((ad) => requestId !== '' && ad.requestId === requestId)
    if (known) return done(c, adOf(world, known))

    const id = nextId(world)
    const parent = readParent(c, body)
    const ad: Ad = {
      id,
      accountId,
      workId: parent?.workId ?? id,
      versionNo: parent
        ? Math.max(...ads.filter((a) => a.workId === parent.workId).map((a) => a.versionNo)) + 1
        : 1,
      requestId,
      coverUrl: '',
      status: 'draft',
      createdAt: now(world),
      updatedAt: now(world),
      publishedAt: null,
      editVersion: 1,
      ...readAd(c, sent),
    }
    ads.push(ad)
    return done(c, adOf(world, ad))
  })

  api.get('/ads/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    return done(c, libraryAdOf(world, ownAd(c)))
  })

  api.put('/ads/:id{[0-9]+}', async (c) => {
    const world = c.get('world')
    const ad = ownAd(c)
    const changes = readAd(c, (await readBody(c)).as<AdPayload>(savedAd))
    // What was made of a draft stays what it was: the next change makes a new version.
    if (adOf(world, ad).assets?.length) refuse(409, 'adChanged', { reason: 'edit_conflict' })
    Object.assign(ad, changes, { updatedAt: now(world), editVersion: ad.editVersion + 1 })
    return done(c, adOf(world, ad))
  })
}
