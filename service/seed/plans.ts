import type { Subscription } from '../billing/records'
import { DAY } from '../core/time'

/** Mei pays with points, the mall by quota, the bakery's plan has ended, and the café needs less from the next period on. */
export function seedPlans(start: number): Subscription[] {
  return [
    {
      accountId: 1,
      planCode: 'gold',
      termMonths: 12,
      endsAt: start + 200 * DAY,
      storeQuota: 5,
      deviceQuota: 20,
      images: { total: 0, left: 0 },
      videoSeconds: { total: 0, left: 0 },
      points: { monthly: 1200, used: 340, extra: 150 },
    },
    {
      accountId: 3,
      planCode: 'diamond',
      termMonths: 1,
      endsAt: start + 12 * DAY,
      storeQuota: 10,
      deviceQuota: 60,
      images: { total: 300, left: 212 },
      videoSeconds: { total: 600, left: 435 },
    },
    {
      accountId: 4,
      planCode: 'basic',
      termMonths: 3,
      endsAt: start - 9 * DAY,
      storeQuota: 1,
      deviceQuota: 2,
      images: { total: 0, left: 0 },
      videoSeconds: { total: 0, left: 0 },
      points: { monthly: 0, used: 0, extra: 60 },
    },
    {
      accountId: 7,
      planCode: 'silver',
      termMonths: 3,
      endsAt: start + 25 * DAY,
      storeQuota: 2,
      deviceQuota: 10,
      extraDevices: 2,
      nextPlanCode: 'basic',
      images: { total: 0, left: 0 },
      videoSeconds: { total: 0, left: 0 },
      points: { monthly: 400, used: 375, extra: 0 },
    },
  ]
}
