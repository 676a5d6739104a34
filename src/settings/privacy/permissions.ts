import { t } from '@/core/messages/catalog'
import { cameraPermission } from '@/core/platform/camera'
import { isNativePlatform } from '@/core/platform/platform'

/** The permissions whose state can be read. */
export const CHECKED_PERMISSIONS = ['camera', 'microphone'] as const
export type CheckedPermission = (typeof CHECKED_PERMISSIONS)[number]
export type PermissionState = 'checking' | 'granted' | 'denied' | 'prompt' | 'unknown'

export type PermissionKey = CheckedPermission | 'photos' | 'bluetooth'

const PERMISSION_STATE_KEYS: Record<PermissionState, string> = {
  checking: 'set.permChecking',
  granted: 'set.permGranted',
  denied: 'set.permDenied',
  prompt: 'set.permPrompt',
  unknown: 'set.permUnknown',
}

/** Reads the state and never asks for the permission. */
export async function readPermission(permission: CheckedPermission): Promise<PermissionState> {
  try {
    if (permission === 'camera' && isNativePlatform()) return stateOf(await cameraPermission())
    return stateOf((await navigator.permissions.query({ name: permission })).state)
  } catch {
    return 'unknown'
  }
}

function stateOf(answer: string): PermissionState {
  if (answer === 'granted' || answer === 'limited') return 'granted'
  if (answer === 'denied') return 'denied'
  return answer === 'prompt' || answer === 'prompt-with-rationale' ? 'prompt' : 'unknown'
}

export function permissionLabel(state: PermissionState): string {
  return t(state === 'unknown' && isNativePlatform() ? 'set.permInSystem' : PERMISSION_STATE_KEYS[state])
}

/** What the sheet of a permission says: whether it is given, what it is for and how to change it. */
export function permissionNotes(
  key: PermissionKey,
  states: Record<CheckedPermission, PermissionState>,
): string[] {
  if (key === 'photos') return [t('set.photosNote1'), t('set.photosNote2')]
  if (key === 'bluetooth') return [t('set.bluetoothNote1'), t('set.bluetoothNote2'), t('set.adjustApp')]
  const use = t(key === 'camera' ? 'set.cameraUse' : 'set.microphoneUse')
  const state = t(PERMISSION_STATE_KEYS[states[key]])
  if (!isNativePlatform()) return [t('set.permReportWeb', { state }), use, t('set.permAdjustWeb')]
  const report = states[key] === 'unknown' ? t('set.permReportAppUnknown') : t('set.permReportApp', { state })
  return [report, use, t('set.permAdjustApp')]
}
