import { createAd } from '@/core/api/ads'
import { sendOrFind } from '@/core/async/applyChange'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { isId, isRecord } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { findGeneration } from '@/generation/api'
import { beginGeneration, followGeneration } from '@/generation/beginGeneration'
import type { CharacterBrief } from './characterDraft'
import { characterAd, characterRequest } from './characterRequest'

export type NamedBrief = CharacterBrief & { name: string }

/** What the merchant pays for, and the ad that it is made in. */
interface CharacterOrder extends Attempt {
  adId: number
  adName: string
  request: ReturnType<typeof characterRequest>
  character: NamedBrief
}

function readOrder(value: unknown): CharacterOrder | null {
  const isOrder = isRecord(value) && isId(value.adId) && isRecord(value.request) && isRecord(value.character)
  return isOrder ? (value as unknown as CharacterOrder) : null
}

export async function newOrder(character: NamedBrief): Promise<CharacterOrder> {
  const { data } = await createAd(characterAd(character))
  return {
    adId: data.id,
    adName: character.name,
    request: characterRequest(character, newRequestId()),
    character: { ...character, prompt: character.prompt.trim() },
  }
}

/** Pays once for a character, whose generation becomes the job that this phone follows. */
export function orderOnce(userId: number | undefined) {
  async function find(order: CharacterOrder) {
    const task = await findGeneration(order.adId)
    return task && followGeneration(order, task)
  }
  const record = storedRecord({ key: userKey('tarvo-character-order-v1', userId), read: readOrder })
  const once = sendOnce({
    record,
    send: (order: CharacterOrder) =>
      sendOrFind(
        () => beginGeneration(order),
        () => find(order),
      ),
    find,
  })
  return {
    ...once,
    /** Another window has learned what became of it. */
    isSettledElsewhere: () => once.open.value !== null && record.read() === null,
  }
}
