/*
 * Keeps the state of the camera and microphone permissions for a settings view. A check puts the
 * states back to 'checking' and lets the answers arrive one by one, so isChecking stays true until
 * the last is in. Coming back from the system settings starts a new check, and the listener for
 * that goes when the component unmounts.
 */
import { computed, onBeforeUnmount, reactive } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { openAppSettings } from '@/core/platform/appSettings'
import {
  CHECKED_PERMISSIONS,
  readPermission,
  type CheckedPermission,
  type PermissionState,
} from './permissions'

/** What this phone allows the app, read on entering, by hand and after a visit to the system settings. */
export function usePermissions() {
  const states = reactive<Record<CheckedPermission, PermissionState>>({
    camera: 'checking',
    microphone: 'checking',
  })
  const isChecking = computed(() => Object.values(states).includes('checking'))
  const begin = latestWins()
  let wasInSystemSettings = false

  function recheckPermissions(): void {
    const isCurrent = begin()
    for (const permission of CHECKED_PERMISSIONS) {
      states[permission] = 'checking'
      void readPermission(permission).then((state) => {
        // A slow answer from an earlier check must not overwrite what a newer one found.
        if (isCurrent()) states[permission] = state
      })
    }
  }

  async function openSystemSettings(): Promise<void> {
    wasInSystemSettings = await openAppSettings()
  }

  function onReturn(): void {
    // The event fires on hiding too, and other trips out of the app start no new check.
    if (document.visibilityState !== 'visible' || !wasInSystemSettings) return
    wasInSystemSettings = false
    recheckPermissions()
  }
  document.addEventListener('visibilitychange', onReturn)
  onBeforeUnmount(() => document.removeEventListener('visibilitychange', onReturn))

  recheckPermissions()
  return { states, isChecking, recheckPermissions, openSystemSettings }
}
