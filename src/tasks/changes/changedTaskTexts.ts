import { formatMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { deliveryOf } from '@/playback/delivery/delivery'
import { impactSpanText, isOpenEnd } from '@/playback/schedule/spanTexts'
import type { ChangedTask, TaskChange } from './taskChange'

const ROLES = new Map([
  ['created', 'td.chgRoleCreated'],
  ['content', 'td.chgRoleContent'],
  ['restored', 'td.chgRoleRestoredTag'],
  ['replaced', 'td.chgRoleReplaced'],
  ['ended', 'td.chgRoleEnded'],
])

/** What became of the task, and when it plays or ends. */
export function changedTaskText(task: ChangedTask, outcome: string): string {
  const role = ROLES.get(task.role)
  return role ? `${t(role)} · ${outcome}` : outcome
}

export function taskSpanText({ role, startTime, endTime }: ChangedTask): string {
  const span = impactSpanText(startTime, endTime)
  // "From …" is a sentence of its own.
  return role === 'restored' && !isOpenEnd(endTime) ? t('td.chgRoleRestored', { span }) : span
}

/** Whether the display has taken over this version of the task; empty when that is not known. */
export function taskApplyText(task: ChangedTask): string {
  const { appliedAt, appliedVersion, taskVersion } = deliveryOf(task) ?? {}
  if (task.applied) {
    const time = formatMoment(appliedAt)
    return time ? t('td.chgRowApplied', { time }) : t('dev.rc.stage.applied')
  }
  if (!task.pendingApply) return ''
  return appliedVersion && task.role !== 'restored'
    ? t('dev.rc.pendingEffect', { applied: appliedVersion, n: taskVersion ?? '' })
    : t('td.chgRowPending')
}

/** What the change did to a task that was there before. */
export function affectedText({ role, before, after }: ChangedTask, phase: TaskChange['phase']): string {
  if (role === 'ended') return t('td.chgAffEnded')
  if (phase === 'cancelled') return t('td.chgAffReverted')
  if (after?.status === 'cancelled') return t('td.chgAffDropped')
  const end = isOpenEnd(before?.endTime) ? t('td.chgOpen') : formatMoment(before?.endTime)
  return t('td.chgAffCut', { time: formatMoment(after?.endTime), end })
}
