import { t } from '@/core/messages/catalog'
import type { ChosenTimes } from '../form/timing'
import { envelopeErrorCode } from '../submission/refusal'

/** Why the service takes a task's times for none, and the field where that is put right. */
export function refusedTimes(
  error: unknown,
  { startMode }: Pick<ChosenTimes, 'startMode'>,
): { text: string; field: 'start' | 'end' } | null {
  switch (envelopeErrorCode(error)) {
    case 'start_invalid':
      return { text: t('nt.errStart'), field: startMode === 'scheduled' ? 'start' : 'end' }
    case 'duration_invalid':
      return { text: t('nt.errEndRange'), field: 'end' }
    default:
      return null
  }
}
