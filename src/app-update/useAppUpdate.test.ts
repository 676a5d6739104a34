/*
 * Takes an offered release through download, check and installation with a plugin made of mocks.
 * The composable runs in an effect scope of its own, so that stopping it ends its watchers and
 * clears the busy flag. Tests set the shared offer, call the returned actions and let promises
 * settle in between, because the steps change only after several awaits. Progress events and the
 * end of a download are triggered by hand.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import * as app from '@/core/platform/appInfo'
import * as platform from '@/core/platform/updatePlugin'
import { updateBusy, updateOffer } from './checks'
import { useAppUpdate } from './useAppUpdate'

const release = {
  releaseId: 12,
  versionCode: 11300,
  versionName: '1.13.0',
  notes: { 'zh-HK': [], 'zh-CN': [], 'en-US': [] },
  size: 1000,
  sha256: 'ab'.repeat(32),
  packageName: 'com.example.sovella',
  downloadUrl: 'https://downloads.example.com/sovella.apk',
}
const failure = (code: string) => Object.assign(new Error(code), { code })

const plugin = {
  canInstall: vi.fn(),
  openInstallSettings: vi.fn(),
  download: vi.fn(),
  cancel: vi.fn(),
  install: vi.fn(),
  addListener: vi.fn(),
}
let tellProgress: (progress: platform.DownloadProgress) => void
let scope: EffectScope
let update: ReturnType<typeof useAppUpdate>

beforeEach(async () => {
  // `{ allowed: true }` lets both permission questions pass, and the other methods' results are
  // not read for it. So by default an update runs through to the end.
  for (const method of Object.values(plugin)) method.mockReset().mockResolvedValue({ allowed: true })
  plugin.addListener.mockImplementation(async (_, listener) => {
    tellProgress = listener
    return { remove: vi.fn() }
  })
  vi.spyOn(platform, 'loadUpdatePlugin').mockReturnValue(plugin)
  vi.spyOn(app, 'installedAppId').mockResolvedValue('com.example.sovella')
  scope = effectScope()
  update = scope.run(useAppUpdate) ?? update
  updateOffer.value = { release, force: false }
  // The new offer makes the checksum watcher reset the dialog and begin a new attempt. If that
  // came only after `start`, the attempt of `start` would be outdated and stop.
  await flushPromises()
})
afterEach(() => {
  scope.stop()
  updateOffer.value = null
})

/** A download that ends when the test says so. */
function slowDownload() {
  // The real functions replace these empty ones only once `download` is called, some awaits after
  // `start`. Tests therefore flush before they end the download.
  const end = { resolve: () => {}, reject: (_: Error) => {} }
  plugin.download.mockImplementation(
    () => new Promise<void>((resolve, reject) => Object.assign(end, { resolve, reject })),
  )
  void update.start()
  return end
}

test('the package is loaded, checked and handed to the installer, and the offer goes', async () => {
  const download = slowDownload()
  await flushPromises()
  tellProgress({ loaded: 400 })
  expect([update.step.value, update.loaded.value, updateBusy.value]).toEqual(['downloading', 400, true])
  tellProgress({ phase: 'verifying' })
  // Bytes reported after the check has begun are ignored, so 400 stays.
  tellProgress({ loaded: 900 })
  expect([update.step.value, update.loaded.value]).toEqual(['verifying', 400])
  download.resolve()
  await flushPromises()
  expect(plugin.install).toHaveBeenCalledWith({ sha256: release.sha256 })
  expect([updateOffer.value, updateBusy.value]).toEqual([null, false])

  // The step stays at "installing" while the offer goes; only the next offer, even of the same
  // release, sets it back.
  updateOffer.value = { release, force: false }
  await flushPromises()
  expect(update.step.value).toBe('prompt')
})

test('a required update is asked for again after the installer has opened', async () => {
  updateOffer.value = { release, force: true }
  await update.start()
  // A required offer cannot be put off, so this changes nothing.
  update.later()
  expect([update.step.value, updateOffer.value?.force]).toEqual(['prompt', true])
})

test.each(['stops', 'refuses to stop'])(
  'after "Cancel download" no installer opens: the phone %s',
  async (it) => {
    const download = slowDownload()
    await flushPromises()
    if (it !== 'stops') plugin.cancel.mockRejectedValue(failure('UNKNOWN'))
    const cancelled = update.cancel()
    // When the phone agrees to stop, `cancel` still waits for the download to end. When it
    // refuses, the error is swallowed and the question returns at once.
    await flushPromises()
    // The phone is asked for nothing new before it has stopped.
    expect(update.step.value).toBe(it === 'stops' ? 'downloading' : 'prompt')
    if (it === 'stops') download.reject(failure('CANCELLED'))
    await cancelled
    expect([update.step.value, updateBusy.value]).toEqual(['prompt', false])
    // In the refused case the download succeeds only now. Its attempt is outdated, so the
    // installer stays closed.
    download.resolve()
    await flushPromises()
    expect([update.step.value, plugin.install.mock.calls]).toEqual(['prompt', []])
  },
)

test('a download that could not be cancelled is shown again by "Update now"', async () => {
  const download = slowDownload()
  await flushPromises()
  plugin.cancel.mockRejectedValue(failure('UNKNOWN'))
  await update.cancel()
  // The running transfer has the same checksum, so this attempt waits for it instead of loading
  // again. Of the two attempts only the later one is current, hence one installation.
  void update.start()
  await flushPromises()
  tellProgress({ loaded: 700 })
  expect([update.step.value, update.loaded.value]).toEqual(['downloading', 700])
  download.resolve()
  await flushPromises()
  expect([plugin.download.mock.calls.length, plugin.install.mock.calls.length]).toEqual([1, 1])
})

test('the package of another app is not even loaded', async () => {
  vi.mocked(app.installedAppId).mockResolvedValue('com.example.other')
  await update.start()
  expect([update.step.value, update.problem.value, plugin.download.mock.calls]).toEqual([
    'failed',
    'package',
    [],
  ])
})

// An unknown code is blamed on the installer only when installing; while downloading it is
// generic. The mock rejects once, so the second `start` succeeds and the offer goes.
test.each([
  ['download', 'HTTP_503', 'network'],
  ['download', 'NO_SPACE', 'noSpace'],
  ['download', 'CHECKSUM_MISMATCH', 'checksum'],
  ['download', 'UNHEARD_OF', 'generic'],
  ['install', 'UNHEARD_OF', 'installer'],
  ['install', 'NOT_DOWNLOADED', 'generic'],
] as const)('%s fails with %s: %s, and can be tried again', async (method, code, problem) => {
  plugin[method].mockRejectedValueOnce(failure(code))
  await update.start()
  expect([update.step.value, update.problem.value]).toEqual(['failed', problem])
  await update.start()
  expect(updateOffer.value).toBeNull()
})

test('the merchant allows the installation first', async () => {
  plugin.canInstall.mockResolvedValue({ allowed: false })
  await update.start()
  // An answer without `allowed` counts as denied here, whereas `canInstall` takes only a plain
  // `false` as a no.
  plugin.openInstallSettings.mockResolvedValueOnce({})
  await update.openSettings()
  expect([update.step.value, update.isStillDenied.value]).toEqual(['permission', true])
  // The settings allow it but the installer still refuses: the step is "permission" again, without
  // the hint that the merchant came back empty-handed.
  plugin.install.mockRejectedValueOnce(failure('INSTALL_NOT_ALLOWED'))
  await update.openSettings()
  expect([update.step.value, update.isStillDenied.value]).toEqual(['permission', false])
  await update.openSettings()
  expect(updateOffer.value).toBeNull()
})

test('another release begins from the start', async () => {
  slowDownload()
  await flushPromises()
  // A new checksum during a transfer cancels it. The mocked download never ends, and the dialog
  // does not wait for it.
  updateOffer.value = { release: { ...release, sha256: 'cd'.repeat(32) }, force: false }
  await flushPromises()
  expect([update.step.value, plugin.cancel.mock.calls.length]).toEqual(['prompt', 1])
})
