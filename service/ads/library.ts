import type { Hono } from 'hono'
import type { AdVersions } from '@/core/api/ads'
import { done, donePage, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { oneOf, record, trimmed, whole } from '../core/checks'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { copyAd } from './copies'
import { newestVersions, NOT_LISTED, ownAd } from './kept'
import type { Ad } from './records'
import { liveUsesOf, referencesOf, versionsOf } from './usage'
import { adOf } from './work'

interface Renaming {
  name: string
  expectedEditVersion: number
}

const renaming = record({ name: trimmed(100), expectedEditVersion: whole(1) })

const newestFirst = (world: World, ad: Ad) => versionsOf(world, ad).sort((a, b) => b.versionNo - a.versionNo)

/** Asked again after a lost answer, the copy that it made is still the newest version. */
function useVersion(world: World, ad: Ad): Ad {
  const [newest = ad] = newestFirst(world, ad)
  if (newest.id === ad.id || newest.copyOf === ad.id) return newest
  return copyAd(world, ad, { versionNo: newest.versionNo + 1 })
}

function trashed(c: Call): Ad[] {
  const storeId = Number(readQuery<{ storeId?: string }>(c, {}, { storeId: idText }).storeId ?? 0)
  const deleted = mine(c, c.get('world').state.ads).filter(
    (ad) => ad.deletedAt && !NOT_LISTED.includes(ad.adType) && (!storeId || ad.storeId === storeId),
  )
  return newestVersions(deleted).sort((a, b) => (b.deletedAt ?? 0) - (a.deletedAt ?? 0))
}

export function libraryRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ads/trash', (c) => {
    const world = c.get('world')
    return donePage(c, trashed(c), (ad) => ({ ...adOf(world, ad), deletedAt: isoTime(ad.deletedAt ?? 0) }))
  })

  api.post('/ads/:id{[0-9]+}/restore', (c) => {
    const world = c.get('world')
    const { stores } = world.state
    const ad = own(c, trashed(c), c.req.param('id'))
    for (const version of versionsOf(world, ad)) {
      const isStoreKept = stores.some(({ id }) => id === version.storeId)
      Object.assign(version, { deletedAt: undefined, storeId: isStoreKept ? version.storeId : 0 })
    }
    return done(c)
  })

  api.get('/ads/:id{[0-9]+}/references', (c) => done(c, referencesOf(c.get('world'), ownAd(c))))

  api.delete('/ads/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    const ad = ownAd(c)
    const references = referencesOf(world, ad)
    if (references.inUse) refuse(409, 'adInUse', { reason: 'ad_in_use', ...references })
    for (const version of versionsOf(world, ad)) version.deletedAt = now(world)
    return done(c)
  })

  api.get('/ads/:id{[0-9]+}/versions', (c) => {
    const world = c.get('world')
    const versions = newestFirst(world, ownAd(c))
    const answer: AdVersions = {
      list: versions.map((ad) => ({
        ...adOf(world, ad),
        liveScheduleCount: liveUsesOf(world, ad, [ad]).length,
      })),
      latestId: versions[0]?.id,
    }
    return done(c, answer)
  })

  api.post('/ads/:id{[0-9]+}/versions', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    body.as(record({}))
    return done(c, adOf(world, useVersion(world, ownAd(c))))
  })

  api.put('/ads/:id{[0-9]+}/info', async (c) => {
    const world = c.get('world')
    const ad = ownAd(c)
    const { name, expectedEditVersion } = (await readBody(c)).as<Renaming>(renaming)
    if (expectedEditVersion !== ad.editVersion) {
      refuse(409, 'adChanged', { reason: 'edit_conflict' })
    }
    Object.assign(ad, { name, updatedAt: now(world), editVersion: ad.editVersion + 1 })
    const { id, updatedAt, editVersion } = adOf(world, ad)
    return done(c, { id, name, updatedAt, editVersion })
  })

  /** What plays nothing but this work ends with it. */
  api.put('/ads/:id{[0-9]+}/status', async (c) => {
    const world = c.get('world')
    const ad = ownAd(c)
    const { status } = (await readBody(c)).as<{ status: 'offline' }>(record({ status: oneOf('offline') }))
    const versions = versionsOf(world, ad)
    for (const { task, adIds } of liveUsesOf(world, ad, versions)) {
      const isAlone = adIds.every((adId) => versions.some(({ id }) => id === adId))
      const stored = isAlone && world.state.playbackTasks.find(({ id }) => id === task.id)
      if (!stored) continue
      const endReason = stored.startTime <= now(world) ? 'stopped' : 'cancelled'
      Object.assign(stored, task, { isDaily: false, endedAt: now(world), endReason })
    }
    Object.assign(ad, { status, updatedAt: now(world), editVersion: ad.editVersion + 1 })
    return done(c)
  })
}
