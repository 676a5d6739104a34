import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import type { ApiRequestOptions } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { isId } from '@/core/records'

/** One work. An address that names none is not asked for, and an answer without a work counts as a refusal. */
export async function readAd(id: number, options?: ApiRequestOptions): Promise<Ad> {
  const work = isId(id) ? (await getAd(id, options)).data : null
  if (!isId(work?.id)) throw new ApiError('', { code: 404 })
  return work
}
