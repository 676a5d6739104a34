import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import type { ApiRequestOptions } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { isId } from '@/core/records'

/** One work. An address that names none is not asked for. */
export async function readAd(id: number, options?: ApiRequestOptions): Promise<Ad> {
  if (!isId(id)) throw new ApiError('', { code: 404 })
  return (await getAd(id, options)).data
}
