import { computed, onScopeDispose, ref, watch } from 'vue'
import { installedAppId } from '@/core/platform/appInfo'
import { loadUpdatePlugin, type UpdatePlugin } from '@/core/platform/updatePlugin'
import { dismissUpdateOffer, updateBusy, updateOffer } from './checks'
import { problemOf, updateErrorCode, type UpdateProblem } from './problems'
import type { AppRelease } from './release'

export type UpdateStep = 'prompt' | 'permission' | 'downloading' | 'verifying' | 'installing' | 'failed'

/** Takes the offered release from the question to the system's installer. */
export function useAppUpdate() {
  const step = ref<UpdateStep>('prompt')
  const loaded = ref(0)
  const problem = ref<UpdateProblem>('generic')
  /** The merchant came back from the system's settings without having allowed it. */
  const isStillDenied = ref(false)

  const isTransferring = computed(() => step.value === 'downloading' || step.value === 'verifying')
  const release = () => updateOffer.value?.release

  // The phone goes on with what it was asked for. Only what the merchant asked for last may change the dialog.
  let attempt = 0
  function begin(): () => boolean {
    const mine = ++attempt
    return () => mine === attempt
  }

  /** The phone loads one package at a time, and may refuse to stop. */
  let transfer: { sha256: string; end: Promise<unknown> } | undefined

  function fail(reason: UpdateProblem): void {
    problem.value = reason
    step.value = 'failed'
  }

  async function start(): Promise<void> {
    const offered = release()
    if (!offered || isTransferring.value) return
    const isCurrent = begin()
    isStillDenied.value = false
    try {
      const plugin = loadUpdatePlugin()
      const mayInstall = await canInstall(plugin)
      if (!isCurrent()) return
      if (mayInstall) await download(plugin, offered, isCurrent)
      else step.value = 'permission'
    } catch {
      if (isCurrent()) fail('generic')
    }
  }

  async function openSettings(): Promise<void> {
    const offered = release()
    if (!offered) return
    const isCurrent = begin()
    isStillDenied.value = false
    try {
      const plugin = loadUpdatePlugin()
      const { allowed } = await plugin.openInstallSettings()
      if (!isCurrent()) return
      if (allowed === true) await download(plugin, offered, isCurrent)
      else isStillDenied.value = true
    } catch {
      if (isCurrent()) fail('generic')
    }
  }

  async function download(
    plugin: UpdatePlugin,
    offered: AppRelease,
    isCurrent: () => boolean,
  ): Promise<void> {
    step.value = 'downloading'
    loaded.value = 0
    const progress = await plugin
      .addListener('progress', (event) => {
        if (!isCurrent()) return
        if (event.phase === 'verifying') step.value = 'verifying'
        else if (step.value === 'downloading') loaded.value = event.loaded ?? loaded.value
      })
      .catch(() => null)
    try {
      const ownId = await installedAppId()
      if (!isCurrent()) return
      // The phone takes any package of this name, also one of another app.
      if (offered.packageName !== ownId) {
        fail('package')
        return
      }
      await load(plugin, offered)
    } catch (error) {
      if (!isCurrent()) return
      const code = updateErrorCode(error)
      if (code === 'CANCELLED') step.value = 'prompt'
      else fail(problemOf(code))
      return
    } finally {
      void progress?.remove()
    }
    if (isCurrent()) await install(plugin, offered, isCurrent)
  }

  /** Follows a download that still runs, also one that could not be cancelled. */
  async function load(plugin: UpdatePlugin, offered: AppRelease): Promise<void> {
    const { downloadUrl: url, sha256, size, versionCode, packageName } = offered
    if (transfer && transfer.sha256 !== sha256) await transfer.end.catch(() => {})
    if (!transfer) {
      const end = plugin.download({ url, sha256, size, versionCode, packageName })
      transfer = { sha256, end: end.finally(() => (transfer = undefined)) }
    }
    await transfer.end
  }

  async function install(
    plugin: UpdatePlugin,
    { sha256 }: AppRelease,
    isCurrent: () => boolean,
  ): Promise<void> {
    step.value = 'installing'
    try {
      await plugin.install({ sha256 })
    } catch (error) {
      if (!isCurrent()) return
      const code = updateErrorCode(error)
      if (code === 'INSTALL_NOT_ALLOWED') step.value = 'permission'
      else fail(code === 'UNKNOWN' ? 'installer' : problemOf(code))
      return
    }
    if (!isCurrent()) return
    if (updateOffer.value?.force) step.value = 'prompt'
    else dismissUpdateOffer()
  }

  async function reopenInstaller(): Promise<void> {
    const offered = release()
    if (!offered) return
    const isCurrent = begin()
    try {
      await install(loadUpdatePlugin(), offered, isCurrent)
    } catch {
      fail('installer')
    }
  }

  /** Whatever the phone makes of it, a download that was cancelled opens no installer. */
  async function cancel(): Promise<void> {
    const isCurrent = begin()
    await stopTransfer()
    if (isCurrent()) step.value = 'prompt'
  }

  async function stopTransfer(): Promise<void> {
    try {
      await loadUpdatePlugin().cancel()
      await transfer?.end
    } catch {
      // It has stopped. What the phone refuses to stop goes on by itself, and nobody waits for it any longer.
    }
  }

  function later(): void {
    if (updateOffer.value?.force) return
    begin()
    dismissUpdateOffer()
  }

  const backToPrompt = () => void (step.value = 'prompt')

  watch(
    () => release()?.sha256,
    (offered) => {
      if (isTransferring.value) void stopTransfer()
      begin()
      // What goes away keeps its looks on the way.
      if (!offered) return
      step.value = 'prompt'
      loaded.value = 0
      isStillDenied.value = false
    },
  )

  watch(
    () => updateOffer.value !== null && (isTransferring.value || step.value === 'installing'),
    (busy) => (updateBusy.value = busy),
    { flush: 'sync' },
  )
  onScopeDispose(() => {
    begin()
    updateBusy.value = false
  })

  return {
    step,
    loaded,
    problem,
    isStillDenied,
    isTransferring,
    start,
    openSettings,
    reopenInstaller,
    cancel,
    later,
    backToPrompt,
  }
}

/** A phone that cannot tell is asked again by its installer. */
async function canInstall(plugin: UpdatePlugin): Promise<boolean> {
  try {
    return (await plugin.canInstall()).allowed !== false
  } catch {
    return true
  }
}
