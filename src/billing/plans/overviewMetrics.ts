import { t } from '@/core/messages/catalog'
import { formatPoints, hasPointsSummary, type PointsSummary } from '../points'
import type { BillingSummary } from '../records'
import { isLowQuota } from './quotas'

/** One number of the overview. */
export interface MetricCell {
  key: 'points' | 'image' | 'video' | 'stores' | 'devices'
  label: string
  value: string
  /** In smaller letters behind the value. */
  unit: string
  note: string
  /** The note is a warning. */
  low: boolean
}

const count = (value: unknown) => (Number.isFinite(value) ? String(value) : '—')

export function overviewMetrics(summary: BillingSummary): MetricCell[] {
  const { storesUsed, storeQuota, devicesUsed, deviceQuota, extraDevices } = summary
  return [
    ...(hasPointsSummary(summary) ? [pointsCell(summary)] : quotaCells(summary)),
    {
      key: 'stores',
      label: t('billing.metricStores'),
      low: false,
      value: count(storesUsed),
      unit: ` / ${count(storeQuota)}`,
      note: t('billing.usedOfQuota'),
    },
    {
      key: 'devices',
      label: t('billing.metricDevices'),
      low: false,
      value: count(devicesUsed),
      unit: ` / ${count(deviceQuota)}`,
      note: extraDevices ? t('billing.includesExtra', { n: extraDevices }) : t('billing.boundOfQuota'),
    },
  ]
}

function pointsCell(summary: PointsSummary): MetricCell {
  const { pointsMonthlyTotal: total, pointsMonthlyRemaining: left, pointsExtra: extra } = summary
  const isActive = summary.status === 'active'
  return {
    key: 'points',
    label: t('billing.metricPoints'),
    value: formatPoints(summary.pointsAvailable),
    unit: '',
    note: pointsNote(summary),
    low: isActive && total > 0 && isLowQuota(left + extra, total + extra),
  }
}

function pointsNote(summary: PointsSummary): string {
  const { status, pointsMonthlyTotal: total, pointsMonthlyRemaining: left, pointsExtra: extra } = summary
  if (extra > 0) {
    const n = formatPoints(extra)
    return status === 'active' ? t('billing.pointsNoteExtra', { n }) : t('billing.pointsNoteKept', { n })
  }
  if (status !== 'active' || total <= 0) return t('billing.pointsNoteNone')
  return t('billing.pointsNoteMonthly', { n: formatPoints(left), total: formatPoints(total) })
}

function quotaCells(summary: BillingSummary): MetricCell[] {
  const { imageQuotaTotal, imageQuotaRemaining, videoQuotaTotal, videoQuotaRemaining } = summary
  const images = { key: 'image', label: t('billing.metricImages') } as const
  const video = { key: 'video', label: t('billing.metricVideo') } as const
  return [
    quotaCell(images, imageQuotaRemaining, imageQuotaTotal),
    quotaCell(video, videoQuotaRemaining, videoQuotaTotal, t('billing.secondsUnit')),
  ]
}

function quotaCell(
  cell: Pick<MetricCell, 'key' | 'label'>,
  left: number,
  total: number,
  suffix = '',
): MetricCell {
  if (!(total > 0)) {
    const note = t('billing.unsupported')
    return { ...cell, value: t('billing.notIncluded'), unit: '', note, low: false }
  }
  const low = isLowQuota(left, total)
  return {
    ...cell,
    value: count(left),
    unit: ` / ${total}${suffix}`,
    low,
    note: low ? t('billing.quotaLow') : t('billing.remainingThisPeriod'),
  }
}
