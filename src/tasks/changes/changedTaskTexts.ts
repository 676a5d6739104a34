import { deliveryOf } from '@/playback/delivery/delivery'
import type { Translate } from '@/core/messages/catalog'
import { impactSpanText, isOpenEnd } from '@/playback/schedule/spanTexts'
import { momentText } from '../timeText'
import type { ChangedTask, TaskChange } from './taskChange'

const ROLES = new Map([
  ['created', 'td.chgRoleCreated'],
  ['content', 'td.chgRoleContent'],
  ['restored', 'td.chgRoleRestoredTag'],
  ['replaced', 'td.chgRoleReplaced'],
  ['ended', 'td.chgRoleEnded'],
])

/** What became of the task, and when it plays or ends. */
export function changedTaskText(translate: Translate, task: ChangedTask, outcome: string): string {
  const role = ROLES.get(task.role)
  return role ? `${translate(role)} · ${outcome}` : outcome
}

export function taskSpanText(translate: Translate, { role, startTime, endTime }: ChangedTask): string {
  const span = impactSpanText(translate, startTime, endTime)
  // "From …" is a sentence of its own.
  return role === 'restored' && !isOpenEnd(endTime) ? translate('td.chgRoleRestored', { span }) : span
}

/** Whether the display has taken over this version of the task; empty when that is not known. */
export function taskApplyText(translate: Translate, task: ChangedTask): string {
  const { appliedAt, appliedVersion, taskVersion } = deliveryOf(task) ?? {}
  if (task.applied) {
    const time = momentText(appliedAt)
    return time ? translate('td.chgRowApplied', { time }) : translate('dev.rc.stage.applied')
  }
  if (!task.pendingApply) return ''
  return appliedVersion && task.role !== 'restored'
    ? translate('dev.rc.pendingEffect', { applied: appliedVersion, n: taskVersion ?? '' })
    : translate('td.chgRowPending')
}

/** What the change did to a task that was there before. */
export function affectedText(
  translate: Translate,
  { role, before, after }: ChangedTask,
  phase: TaskChange['phase'],
): string {
  if (role === 'ended') return translate('td.chgAffEnded')
  if (phase === 'cancelled') return translate('td.chgAffReverted')
  if (after?.status === 'cancelled') return translate('td.chgAffDropped')
  const end = isOpenEnd(before?.endTime) ? translate('td.chgOpen') : momentText(before?.endTime)
  return translate('td.chgAffCut', { time: momentText(after?.endTime), end })
}
