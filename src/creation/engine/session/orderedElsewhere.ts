import type { Ad } from '@/core/api/adRecord'
import { listAds, listAdVersions } from '@/core/api/ads'
import { PAGE_SIZE } from '@/core/api/readPages'
import { within } from '@/core/async/within'
import type { CreationDraft } from '../draft/creationDraft'
import { generationInputKey } from '../request/generationInputKey'
import { savedDraft } from './adCreation'
import { isSame } from './catchUp'

/** The shop waits for its order meanwhile. */
const PATIENCE = 5000
const silent = { silent: true }

/**
 * The ad that another phone has made of the same talk, where it stands just so; null for none. An ad keeps all that was said
 * with its times, which are others in a talk of its own.
 */
export async function findOrderedElsewhere(draft: CreationDraft): Promise<number | null> {
  const { storeId, messages } = draft
  const lastSaid = messages.at(-1)
  if (!lastSaid) return null
  const input = generationInputKey(draft)
  const isOrdered = (ad: Ad) => {
    const theirs = savedDraft(ad)
    return theirs && isSame(theirs.messages, messages) && generationInputKey(theirs) === input
  }
  /** It may have been changed on the canvas since: of its versions, only the newest is listed. */
  const mayHide = ({ versionCount = 1, createdAt = '' }: Ad) =>
    versionCount > 1 && Date.parse(createdAt) > Date.parse(lastSaid.at)

  async function find(): Promise<number | null> {
    const newest = { page: 1, pageSize: PAGE_SIZE, ...(storeId > 0 && { storeId }) }
    const { list } = (await listAds(newest, silent)).data
    const listed = list.find(isOrdered)
    if (listed) return listed.id
    const works = await Promise.all(list.filter(mayHide).map(({ id }) => listAdVersions(id)))
    return works.flatMap(({ data }) => data.list).find(isOrdered)?.id ?? null
  }
  const look = () => within(PATIENCE, find())
  // One answer may get lost; a service that gives none keeps nobody from ordering.
  return look()
    .catch(look)
    .catch(() => null)
}
