import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import { getPlatform } from './platform'

interface UpdatePackage {
  url: string
  sha256: string
  size: number
  versionCode: number
  packageName: string
}

export interface DownloadProgress {
  phase?: string
  loaded?: number
}

/** The app's own native part that loads, checks and installs a newer version. Failures carry a `code`. */
export interface UpdatePlugin {
  canInstall(): Promise<{ allowed?: boolean }>
  /** Ends when the merchant comes back from the system's page. */
  openInstallSettings(): Promise<{ allowed?: boolean }>
  /** Ends when the package is there and has been checked. */
  download(release: UpdatePackage): Promise<unknown>
  cancel(): Promise<unknown>
  /** Ends when the system's installer is open. */
  install(file: { sha256: string }): Promise<unknown>
  addListener(
    event: 'progress',
    listener: (progress: DownloadProgress) => void,
  ): Promise<PluginListenerHandle>
}

const NAME = 'TarvoUpdate'
let plugin: UpdatePlugin | undefined

export function hasUpdatePlugin(): boolean {
  return getPlatform() === 'android' && Capacitor.isPluginAvailable(NAME)
}

export function loadUpdatePlugin(): UpdatePlugin {
  if (!hasUpdatePlugin()) throw new Error('native update unavailable')
  plugin ??= registerPlugin<UpdatePlugin>(NAME)
  return plugin
}
