import { expect, it } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import type { Device } from '@/core/api/devices'
import { pickerTime } from '@/core/format/pickerTime'
import { useUpdateTime, validScheduledAt } from './updateTime'

const noon = new Date('2026-12-24T12:00').getTime()
const MINUTE = 60_000
const DAY = 1440 * MINUTE

it.each([
  ['half a minute', 0.5 * MINUTE, false],
  ['a minute', MINUTE, true],
  ['thirty days', 30 * DAY, true],
  ['a minute more', 30 * DAY + MINUTE, false],
])('plans an update %s ahead: %s', (_, ahead, isValid) => {
  const now = noon - (ahead % MINUTE)
  const moment = now + ahead
  expect(validScheduledAt(pickerTime(moment), now)).toBe(isValid ? new Date(moment).toISOString() : null)
})

it('keeps the chosen time until the display moves to another store', async () => {
  const open = async (storeId: number) => {
    const device = shallowRef<Device | null>(null)
    const time = useUpdateTime(7, device)
    device.value = { id: 7, storeId } as Device
    await nextTick()
    return time
  }
  const first = await open(3)
  first.when.value = 'later'
  first.at.value = '2026-12-25T03:00'
  await nextTick()
  expect((await open(5)).when.value).toBe('now')
  const again = await open(3)
  expect([again.when.value, again.at.value]).toEqual(['later', '2026-12-25T03:00'])
  again.reset()
  await nextTick()
  expect((await open(3)).when.value).toBe('now')
})
