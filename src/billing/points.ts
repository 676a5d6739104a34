import type { BillingSummary, PointsPrices } from './records'

type PriceCode = 'image' | 'video_720p' | 'video_1080p'

export interface PointsCost {
  priceCode: PriceCode
  /** Images, or seconds of video. */
  quantity: number
  points: number
}

/** What is to be generated, as forms and drafts hold it. */
export interface PricedOutput {
  outputType?: string
  /** Seconds. */
  duration?: number | string | null
  resolution?: string
  images?: number | string | null
}

const UNIT_PRICES = {
  image: 'image',
  video_720p: 'video720p',
  video_1080p: 'video1080p',
} as const satisfies Record<PriceCode, keyof PointsPrices>

/** The length that a video is made and charged in: 4 to 15 whole seconds, 5 when nobody chose. */
export function clampVideoSeconds(value: unknown): number {
  const seconds = Number(value)
  if (!Number.isFinite(seconds) || seconds <= 0) return 5
  return Math.min(15, Math.max(4, Math.round(seconds)))
}

/** Only for accounts that pay with points: see `hasPointsSummary`. */
export function pointsCost(prices: PointsPrices, output: PricedOutput): PointsCost {
  const cost = (priceCode: PriceCode, quantity: number) => ({
    priceCode,
    quantity,
    points: prices[UNIT_PRICES[priceCode]] * quantity,
  })
  if (output.outputType === 'video') {
    const priceCode = output.resolution === '1080p' ? 'video_1080p' : 'video_720p'
    return cost(priceCode, clampVideoSeconds(output.duration))
  }
  return cost('image', Math.max(1, Math.trunc(Number(output.images) || 1)))
}

export type PointsSummary = BillingSummary &
  Required<
    Pick<
      BillingSummary,
      | 'pointsMonthlyTotal'
      | 'pointsMonthlyUsed'
      | 'pointsMonthlyRemaining'
      | 'pointsExtra'
      | 'pointsAvailable'
      | 'pointsPrices'
    >
  >

/** Whether the account pays with points. Others have a quota of images and one of video seconds. */
export function hasPointsSummary(summary: BillingSummary | null | undefined): summary is PointsSummary {
  if (!summary?.pointsPrices) return false
  const { image, video720p, video1080p } = summary.pointsPrices
  const balances = [
    summary.pointsMonthlyTotal,
    summary.pointsMonthlyUsed,
    summary.pointsMonthlyRemaining,
    summary.pointsExtra,
    summary.pointsAvailable,
  ]
  return (
    balances.every(Number.isFinite) &&
    [image, video720p, video1080p].every((price) => Number.isFinite(price) && price > 0)
  )
}

const wholeNumber = new Intl.NumberFormat('en-US', { maximumFractionDigits: 0 })

export function formatPoints(points: unknown): string {
  return typeof points === 'number' && Number.isFinite(points) ? wholeNumber.format(points) : '—'
}
