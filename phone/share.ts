import { definePlugin, emit } from './bridge'

/** Takes files out of the Android app, or fails to: `phone.share.next = 'NOT_INSTALLED'`. */
export const share = {
  /** What becomes of the next files: they arrive, or the operation fails with a code. */
  next: 'arrives' as 'arrives' | (string & {}),
  /** The phone offers its list of apps in place of a platform's own screen. */
  offersChooser: false,
  /** How long a download takes, in milliseconds. */
  duration: 1200,
  /** What went to other apps, by platform and address. */
  handed: [] as string[],
  album: [] as string[],
}

const STEPS = 12
const SIZE = 4_800_000
const failure = (code: string) => Object.assign(new Error(code), { code })
const pause = (time: number) => new Promise((done) => setTimeout(done, time))

interface Operation {
  url: string
  requestId: string
}
let running = ''

async function download({ url, requestId }: Operation): Promise<void> {
  if (running) throw failure('BUSY')
  if (!/^https?:/.test(url)) throw failure('INVALID_ARGUMENT')
  running = requestId
  try {
    for (let step = 1; step <= STEPS; step++) {
      await pause(share.duration / STEPS)
      if (running !== requestId) throw failure('CANCELLED')
      emit('TarvoShare', 'progress', { requestId, loaded: (SIZE * step) / STEPS, total: SIZE })
    }
    if (share.next !== 'arrives') throw failure(share.next)
  } finally {
    running = ''
  }
}

definePlugin('TarvoShare', {
  openComposer: async ({ platform, ...file }: Operation & { platform: string }) => {
    await download(file)
    share.handed.push(`${platform} ${file.url}`)
    return { via: share.offersChooser || platform === 'system' ? 'chooser' : 'app' }
  },
  saveToAlbum: async (picture: Operation) => {
    await download(picture)
    const duplicate = share.album.includes(picture.url)
    if (!duplicate) share.album.push(picture.url)
    return { duplicate }
  },
  cancel: ({ requestId }: Operation) => {
    if (running === requestId) running = 'cancelled'
  },
})
