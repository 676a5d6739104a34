import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useAdInfo } from './useAdInfo'

const ad: Ad = { id: 5, name: 'Lunch', editVersion: 3 }
const conflict = new ApiError('', { code: 409, data: { reason: 'edit_conflict' } })
const noAnswer = new ApiError('', { isTransportError: true })

/** Renames succeed or fail in turn; the ad is read as it stands at that moment. */
async function open(...answers: unknown[]) {
  const shop = { ad }
  vi.spyOn(apiClient, 'get').mockImplementation(
    async () => ({ code: 0, message: '', data: shop.ad }) as never,
  )
  const put = vi.spyOn(apiClient, 'put').mockImplementation(async () => {
    const data = answers.shift()
    if (data instanceof Error) throw data
    return { code: 0, message: '', data } as never
  })
  const info = useAdInfo(5, () => {})
  await flushPromises()
  return { ...info, shop, put }
}

it('sends a name once it has changed, as the ad was last seen', async () => {
  const { name, save, isSaved, isChanged, put } = await open({ editVersion: 4 })
  name.value = ' Lunch '
  expect([await save(), put.mock.calls.length]).toEqual([true, 0])
  name.value = ' Noon '
  expect([await save(), isSaved.value, isChanged.value, name.value]).toEqual([true, true, false, 'Noon'])
  expect(put.mock.lastCall?.slice(0, 2)).toEqual(['/ads/5/info', { name: 'Noon', expectedEditVersion: 3 }])
})

it.each([
  ['', false],
  ['  ', false],
  ['麵'.repeat(100), true],
  ['🍜'.repeat(50) + '麵'.repeat(50), true],
  ['麵'.repeat(101), false],
])('takes names of 1 to 100 characters (%#)', async (typed, isTaken) => {
  const { name, save, put } = await open({})
  name.value = typed
  expect(await save()).toBe(isTaken || t('adDetail.info.nameRule'))
  expect(put).toHaveBeenCalledTimes(isTaken ? 1 : 0)
})

it('keeps what was typed when another page was faster, until the latest name is loaded', async () => {
  const { name, save, problem, load, shop } = await open(conflict)
  name.value = 'Noon'
  shop.ad = { ...ad, name: 'Midday', editVersion: 4 }
  expect(await save()).toBe(t('adDetail.info.conflict'))
  expect([name.value, problem.value?.kind]).toEqual(['Noon', 'conflict'])
  await load()
  expect([name.value, problem.value]).toEqual(['Midday', null])
})

it('shows that somebody else has deleted the ad', async () => {
  const { name, save, ad: shown, isChanged } = await open(new ApiError('Not found.', { code: 404 }))
  name.value = 'Noon'
  expect([await save(), shown.value, isChanged.value]).toEqual(['Not found.', null, false])
})

it('takes an own name without an answer for no edit of somebody else', async () => {
  vi.useFakeTimers()
  const { name, save, shop, put } = await open(noAnswer, { editVersion: 5 })
  vi.mocked(apiClient.get).mockRejectedValueOnce(noAnswer).mockRejectedValueOnce(noAnswer)
  name.value = 'Noon'
  const saving = save()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await saving).toBe(t('common.unconfirmed'))
  vi.useRealTimers()

  shop.ad = { ...ad, name: 'Noon', editVersion: 4 }
  name.value = 'Noontime'
  expect([await save(), name.value]).toEqual([true, 'Noontime'])
  expect(put.mock.lastCall?.[1]).toEqual({ name: 'Noontime', expectedEditVersion: 4 })
})

it.each([
  ['only the answer was lost', noAnswer],
  ['a repeat is refused because the first try got through', conflict],
])('counts a name as saved when %s', async (_, failure) => {
  const { name, save, isSaved, shop } = await open(failure)
  name.value = 'Noon'
  shop.ad = { ...ad, name: 'Noon', editVersion: 4 }
  expect([await save(), isSaved.value]).toEqual([true, true])
})
