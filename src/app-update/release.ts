import type { LocaleCode } from '@/core/messages/catalog'
import { asRecord, asText, asTexts, isId, isRecord } from '@/core/records'

/** What changed, by language. Arabic is the one that a release may leave out. */
export type ReleaseNotes = Record<Exclude<LocaleCode, 'ar'>, string[]> & { ar?: string[] }

export interface AppRelease {
  releaseId: number
  versionCode: number
  versionName: string
  notes: ReleaseNotes
  /** In bytes. */
  size: number
  sha256: string
  packageName: string
  downloadUrl: string
}

export type AppUpdateInfo =
  { hasUpdate: true; force: boolean; latest: AppRelease } | { hasUpdate: false; force: false; latest: null }

/** "1.12.0" is 11200. Null for a name that has no such number. */
export function parseVersionCode(versionName: string): number | null {
  const [, major, minor, patch] = versionName.match(/^(\d+)\.(\d{1,2})\.(\d{1,2})$/) ?? []
  return major ? Number(major) * 10_000 + Number(minor) * 100 + Number(patch) : null
}

/** The service's answer. A release that is incomplete, or no newer than the app, is no update. */
export function parseAppUpdate(answer: unknown, installedVersion: number): AppUpdateInfo {
  const { hasUpdate, force, latest } = asRecord(answer)
  const release = hasUpdate === true ? normalizeRelease(latest) : null
  return release && release.versionCode > installedVersion
    ? { hasUpdate: true, force: force === true, latest: release }
    : { hasUpdate: false, force: false, latest: null }
}

function normalizeRelease(value: unknown): AppRelease | null {
  if (!isRecord(value)) return null
  const { releaseId, versionCode, size, downloadUrl } = value
  const versionName = asText(value.versionName).trim()
  const packageName = asText(value.packageName).trim()
  const sha256 = asText(value.sha256).trim().toLowerCase()
  if (!isId(versionCode) || !isId(size) || !versionName || !packageName) return null
  if (!/^[0-9a-f]{64}$/.test(sha256) || !isSecureAddress(downloadUrl)) return null
  return {
    releaseId: Number.isSafeInteger(releaseId) ? Number(releaseId) : 0,
    versionCode,
    versionName,
    notes: readNotes(value.notes),
    size,
    sha256,
    packageName,
    downloadUrl,
  }
}

function isSecureAddress(value: unknown): value is string {
  try {
    return typeof value === 'string' && new URL(value).protocol === 'https:'
  } catch {
    return false
  }
}

function readNotes(value: unknown): ReleaseNotes {
  const given = asRecord(value)
  const arabic = asTexts(given.ar)
  return {
    'zh-HK': asTexts(given['zh-HK']),
    'zh-CN': asTexts(given['zh-CN']),
    'en-US': asTexts(given['en-US']),
    ...(arabic.length ? { ar: arabic } : {}),
  }
}

/** In the reader's language, else in the one that they most likely read too. */
export function releaseNotesFor(notes: ReleaseNotes, locale: LocaleCode): string[] {
  const order: LocaleCode[] =
    locale === 'ar' ? ['ar', 'en-US', 'zh-HK', 'zh-CN'] : [locale, 'zh-HK', 'en-US', 'zh-CN']
  return order.map((code) => notes[code] ?? []).find((list) => list.length > 0) ?? []
}
