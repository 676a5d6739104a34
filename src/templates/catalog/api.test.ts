/*
 * Checks, with the HTTP client stubbed, that the currency set for the app reaches the request
 * parameters when a single canvas template is fetched.
 */
import { expect, it, vi } from 'vitest'
import { setCurrency } from '@/core/format/money'
import { apiClient } from '@/core/http/client'
import { getCanvasTemplate } from './api'

it('asks for a canvas template with prices in the merchant’s currency', async () => {
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: { id: 5 } })
  setCurrency('AED')
  await getCanvasTemplate(5)
  expect(get).toHaveBeenCalledWith('/canvas-templates/5', { params: { currency: 'AED' } })
})
