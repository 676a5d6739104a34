import { formatHour } from '@/core/format/time'
import { t, te } from '@/core/messages/catalog'

export function lockErrorText(code: string, until?: string | null): string {
  if (code === 'settings_locked' && until) return t('lock.lockedNote', { time: formatHour(until) })
  return te(`lock.err.${code}`) ? t(`lock.err.${code}`) : t('lock.err.unknown')
}
