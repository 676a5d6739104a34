import { asRecord, asTexts, fromJson, isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { KMT_IMAGE_MODEL_IDS, SEEDREAM_PRO_MODEL_ID } from '@/generation/imageModels'

/** A photo that the AI makes of a product. */
export interface ProductImageJob {
  taskId: number
  /** Milliseconds. */
  started: number
}

function readJob(value: unknown): ProductImageJob | null {
  if (!isRecord(value)) return null
  const { taskId, started } = value
  return Number.isFinite(taskId) && Number.isFinite(started)
    ? { taskId: Number(taskId), started: Number(started) }
    : null
}

/** Kept on the phone, so that the photo is found however long the merchant was away. */
export const imageJobOf = (userId: number | undefined, productId: number) =>
  storedRecord({ key: `${userKey('tarvo-product-image', userId)}:${productId}`, read: readJob })

/** The address of the finished photo, or the empty text. */
export const resultImage = (resultData: unknown): string =>
  asTexts(asRecord(fromJson(resultData)).images)[0] ?? ''

/** For administrators; the empty one leaves the choice to the service. */
export const PRODUCT_IMAGE_MODELS = [
  '',
  ...KMT_IMAGE_MODEL_IDS,
  'poe-image',
  'gpt-image-2',
  'gpt-image-1.5',
  SEEDREAM_PRO_MODEL_ID,
  'doubao-seedream-5-0-260128',
  'doubao-seedream-4-5-251128',
  'doubao-seedream-4-0-250828',
] as const
