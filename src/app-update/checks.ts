import { ref, shallowRef } from 'vue'
import { getAppUpdate } from '@/app-update/api'
import { onAppResume } from '@/core/platform/appInfo'
import { hasUpdatePlugin } from '@/core/platform/updatePlugin'
import { isRecord } from '@/core/records'
import { settings } from '@/core/settings'
import { storedRecord } from '@/core/storage/storedRecord'
import { parseAppUpdate, parseVersionCode, type AppRelease, type AppUpdateInfo } from './release'

/** The only release channel whose app updates itself. */
const UPDATE_CHANNEL = 0
const UPDATE_SNOOZE_MS = 24 * 60 * 60 * 1000
const UPDATE_RESUME_CHECK_MS = 60 * 60 * 1000

export interface UpdateOffer {
  release: AppRelease
  /** The app cannot be used any longer without it. */
  force: boolean
}

/** What the update dialog offers. */
export const updateOffer = shallowRef<UpdateOffer | null>(null)
/** A download, its check or an installation runs: the offer must not change under it. */
export const updateBusy = ref(false)
export const updateChecking = ref(false)
/** The release that the last answer named, whether or not it is offered just now. */
export const lastUpdateCheck = shallowRef<UpdateOffer | null>(null)

const versionCode = parseVersionCode(settings.versionName)
let lastAnswerAt = 0
let checkUnderWay: Promise<AppUpdateInfo | null> | null = null

export function appUpdateSupported(): boolean {
  return settings.releaseChannel === UPDATE_CHANNEL && versionCode !== null && hasUpdatePlugin()
}

/** Asks for a newer version. Who asks by hand is offered it even after "Later". */
export async function checkAppUpdate({ manual = false } = {}): Promise<
  'unsupported' | 'failed' | 'none' | 'available'
> {
  if (!appUpdateSupported()) return 'unsupported'
  checkUnderWay ??= fetchAppUpdate().finally(() => (checkUnderWay = null))
  const answer = await checkUnderWay
  if (!answer) return 'failed'
  if (!answer.hasUpdate) {
    if (!updateBusy.value) updateOffer.value = null
    return 'none'
  }
  const { latest: release, force } = answer
  if (manual || force || !isSnoozed(release.versionCode)) offer({ release, force })
  return 'available'
}

async function fetchAppUpdate(): Promise<AppUpdateInfo | null> {
  if (versionCode === null) return null
  updateChecking.value = true
  try {
    const { data } = await getAppUpdate(settings.releaseChannel, versionCode)
    const answer = parseAppUpdate(data, versionCode)
    lastAnswerAt = Date.now()
    lastUpdateCheck.value = answer.hasUpdate ? { release: answer.latest, force: answer.force } : null
    return answer
  } catch {
    // Nobody waits for it at the start, and who asked by hand is told by the settings.
    return null
  } finally {
    updateChecking.value = false
  }
}

function offer(next: UpdateOffer): void {
  const current = updateOffer.value
  const isSameRelease =
    current?.release.versionCode === next.release.versionCode &&
    current.release.sha256 === next.release.sha256
  const becomesRequired = isSameRelease && next.force && !current.force
  if (updateBusy.value) {
    if (becomesRequired) updateOffer.value = { ...current, force: true }
  } else if (!isSameRelease || current.force !== next.force) {
    updateOffer.value = next
  }
}

const snooze = storedRecord({
  key: 'app_update_snooze',
  read: (value) =>
    isRecord(value) && typeof value.versionCode === 'number' && typeof value.until === 'number'
      ? { versionCode: value.versionCode, until: value.until }
      : null,
})

function isSnoozed(version: number): boolean {
  const record = snooze.read()
  const left = (record?.until ?? 0) - Date.now()
  // A clock that was set back would keep the offer away for long.
  return record?.versionCode === version && left > 0 && left <= UPDATE_SNOOZE_MS
}

/** Puts the offer away, for a day unless told otherwise. One that is required stays. */
export function dismissUpdateOffer({ snooze: forADay = true } = {}): void {
  const dismissed = updateOffer.value
  if (!dismissed || dismissed.force) return
  if (forADay) {
    snooze.write({ versionCode: dismissed.release.versionCode, until: Date.now() + UPDATE_SNOOZE_MS })
  }
  updateOffer.value = null
}

let hasStarted = false

/** Looks for an update now and, at most once an hour, when the merchant comes back to the app. */
export function startUpdateChecks(): void {
  if (hasStarted || !appUpdateSupported()) return
  hasStarted = true
  void checkAppUpdate()
  onAppResume(() => {
    if (Date.now() - lastAnswerAt >= UPDATE_RESUME_CHECK_MS) void checkAppUpdate()
  }).catch(() => {
    // The next start looks again.
  })
}
