import { t } from '@/core/messages/catalog'

const MINUTE = 60_000
const DAY = 24 * 60

/** A length of time in its two largest units; minutes alone up to two hours, hours up to two days. */
export function formatSpan(milliseconds: number): string {
  const minutes = Math.floor(milliseconds / MINUTE)
  if (minutes < 1) return t('dev.spanUnderMinute')
  if (minutes < 120) return t('dev.spanMinutes', { n: minutes })
  if (minutes < 2 * DAY) {
    const [h, m] = [Math.floor(minutes / 60), minutes % 60]
    return m ? t('dev.spanHoursMinutes', { h, m }) : t('dev.spanHours', { h })
  }
  const [d, h] = [Math.floor(minutes / DAY), Math.floor((minutes % DAY) / 60)]
  return h ? t('dev.spanDaysHours', { d, h }, d) : t('dev.spanDays', { d }, d)
}
