import { listAds } from '@/core/api/ads'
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
  if (messages.length === 0) return null
  const input = generationInputKey(draft)
  async function look(): Promise<number | null> {
    const newest = { page: 1, pageSize: PAGE_SIZE, ...(storeId > 0 && { storeId }) }
    const { data } = await within(PATIENCE, listAds({ ...newest, source: 'ai' }, silent))
    const found = data.list.find((ad) => {
      const theirs = savedDraft(ad)
      return theirs && isSame(theirs.messages, messages) && generationInputKey(theirs) === input
    })
    return found?.id ?? null
  }
  // One answer may get lost; a service that gives none keeps nobody from ordering.
  return look()
    .catch(look)
    .catch(() => null)
}
