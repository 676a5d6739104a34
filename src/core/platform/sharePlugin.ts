import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'
import { getPlatform } from './platform'

export const NATIVE_SHARE_CODES = [
  'INVALID_ARGUMENT',
  'NOT_INSTALLED',
  'UNSUPPORTED_MEDIA',
  'DOWNLOAD_FAILED',
  'TOO_LARGE',
  'NO_SPACE',
  'PERMISSION_DENIED',
  'SAVE_FAILED',
  'CANCELLED',
  'BUSY',
] as const
export type NativeShareCode = (typeof NATIVE_SHARE_CODES)[number] | 'UNKNOWN'

export interface ShareProgress {
  requestId?: unknown
  loaded?: unknown
  total?: unknown
}

/** The app's own native part: it loads a file from its web address and takes it out of the app. */
export interface SharePlugin {
  /** `via` "chooser": the file went to the system's list of apps instead. */
  openComposer(share: {
    platform: string
    url: string
    mediaKind: 'image' | 'video'
    mime: string
    title: string
    requestId: string
  }): Promise<{ via?: string } | undefined>
  /** `duplicate`: the picture was in the album already. */
  saveToAlbum(picture: {
    url: string
    mime: string
    requestId: string
  }): Promise<{ duplicate?: boolean } | undefined>
  /** The operation itself then ends with CANCELLED. */
  cancel(operation: { requestId: string }): Promise<unknown>
  addListener(event: 'progress', listener: (progress: ShareProgress) => void): Promise<PluginListenerHandle>
}

const NAME = 'TarvoShare'
let plugin: SharePlugin | undefined

export function nativeShareAvailable(): boolean {
  return getPlatform() === 'android' && Capacitor.isPluginAvailable(NAME)
}

// Not async: a promise would take the plugin for another promise.
export function loadNativeSharePlugin(): SharePlugin {
  if (!nativeShareAvailable()) throw new Error('native share unavailable')
  return (plugin ??= registerPlugin<SharePlugin>(NAME))
}

export function nativeErrorCode(error: unknown): NativeShareCode {
  const { code } = Object(error) as { code?: unknown }
  return NATIVE_SHARE_CODES.find((known) => known === code) ?? 'UNKNOWN'
}
