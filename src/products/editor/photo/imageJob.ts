import type { Attempt } from '@/core/async/sendOnce'
import { asRecord, asTexts, fromJson, isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { KMT_IMAGE_MODEL_IDS, SEEDREAM_PRO_MODEL_ID } from '@/generation/imageModels'
import type { ProductImageRequest } from '../../api'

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

/** A photo that was asked for, until the service has named its task. */
export interface PhotoRequest extends Attempt {
  photo: ProductImageRequest
}

const readPhotoRequest = (value: unknown): PhotoRequest | null =>
  isRecord(value) && isRecord(value.photo) && typeof value.photo.requestId === 'string'
    ? (value as unknown as PhotoRequest)
    : null

export const photoRequestOf = (userId: number | undefined, productId: number) =>
  storedRecord({
    key: `${userKey('tarvo-product-image-request', userId)}:${productId}`,
    read: readPhotoRequest,
  })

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
