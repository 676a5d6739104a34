import type { TimingBody } from '@/tasks/form/timing'
import type { ConflictMode } from '@/tasks/impact/plans'
import { both, flag, listOf, matching, oneOf, record, text, trimmed, whole, type Check } from '../core/checks'

const MOST_WORKS = 12

const id = whole(1)
const token = text({ min: 1 })
const requestId = text({ min: 1, max: 64 })
const resolution = oneOf('', 'temporary', 'queue', 'replace')
const imageSeconds = whole(1, 600)
const videoPlays = whole(1, 20)

/** A work for a task; both numbers are sent, whatever the work is made of. */
export interface ChosenItem {
  adId: number
  imageSeconds: number
  videoPlays: number
}
const items = listOf(record({ adId: id, imageSeconds, videoPlays }), MOST_WORKS)

/** Of an app that can follow a change which is held for review. */
const reviewAware = flag

const always = { startNow: flag, openEnded: flag }
const sometimes = { startTime: text(), durationMinutes: whole() }

/** What begins at once names no start, and what plays until somebody stops it no length. */
const timesThatAgree: Check = (value) => {
  const { startNow, startTime, openEnded, durationMinutes } = value as TimingBody
  if (startNow !== (startTime === undefined)) return 'startTime'
  return openEnded === (durationMinutes === undefined) ? null : 'durationMinutes'
}

export const timing = both(record(always, sometimes), timesThatAgree)

export interface TaskBody extends TimingBody {
  name: string
  items: ChosenItem[]
  planToken: string
  resolution: ConflictMode | ''
  requestId: string
  expectStoreId: number
  reviewAware?: boolean
}
export const newTask = both(
  record(
    {
      ...always,
      name: trimmed(100),
      items,
      planToken: token,
      resolution,
      requestId,
      expectStoreId: id,
    },
    { ...sometimes, reviewAware },
  ),
  timesThatAgree,
)

const MOST_DISPLAYS = 50

const displaysOf = (more: Readonly<Record<string, Check>>) =>
  listOf(record({ deviceId: id, expectStoreId: id, ...more }), MOST_DISPLAYS)

interface BatchDisplay {
  deviceId: number
  expectStoreId: number
}

export interface BatchPlanBody extends TimingBody {
  targets: BatchDisplay[]
}
export const batchPlan = both(record({ ...always, targets: displaysOf({}) }, sometimes), timesThatAgree)

export interface BatchBody extends TimingBody {
  batchId: string
  name: string
  items: ChosenItem[]
  targets: (BatchDisplay & Pick<TaskBody, 'planToken' | 'resolution'>)[]
  reviewAware?: boolean
}
export const newBatch = both(
  record(
    {
      ...always,
      batchId: requestId,
      name: trimmed(100),
      items,
      targets: displaysOf({ planToken: token, resolution }),
    },
    { ...sometimes, reviewAware },
  ),
  timesThatAgree,
)

export interface InsertionBody {
  items: ChosenItem[]
  position: number
  /** The works take the place of the medium there. */
  replace?: boolean
  /** How many media go, where a film stands several times in a row. */
  replaceCount?: number
  planToken: string
  requestId: string
  expectAssetIds: number[]
  expectDeviceId: number
  /** 0 when the display is in no store. */
  expectStoreId: number
  reviewAware?: boolean
}
export const insertion = both(
  record(
    {
      items,
      position: whole(),
      planToken: token,
      requestId,
      expectAssetIds: listOf(id),
      expectDeviceId: id,
      expectStoreId: whole(),
    },
    { replace: flag, replaceCount: whole(2), reviewAware },
  ),
  (value) => {
    const { replace, replaceCount } = value as InsertionBody
    return replaceCount !== undefined && !replace ? 'replaceCount' : null
  },
)

export interface ItemBody {
  /** What the merchant saw in the task, and which of it is meant. */
  expectAssetIds: number[]
  assetIds: number[]
}
const meant = { expectAssetIds: listOf(id), assetIds: listOf(id) }
export const itemRemoval = record(meant)

export interface ItemEditBody extends ItemBody {
  title: string
  /** One of them: of a picture, or of a film. */
  imageSeconds?: number
  videoPlays?: number
}
export const itemEdit = both(
  record({ ...meant, title: trimmed(100) }, { imageSeconds, videoPlays }),
  (value) => {
    const sent = value as ItemEditBody
    return (sent.imageSeconds === undefined) === (sent.videoPlays === undefined) ? 'videoPlays' : null
  },
)

export const restoration = record({ planToken: token, requestId })

const word = (max: number) => both(text({ min: 1, max }), matching(/^[\w-]+$/))
/** What merchants do on the way to a change. */
export const events = record({
  events: listOf(
    record(
      { name: text({ min: 1 }) },
      { operationId: word(64), previewVersion: word(32), kind: word(20), mode: word(20) },
    ),
    20,
  ),
})
