import { onScopeDispose, ref, shallowRef } from 'vue'
import { uploadImage, uploadVideo } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { inspectUploadMedia } from './pickedMedia'
import type { UploadMedia } from './uploadRecord'

/** A picked picture or film, here and on its way to the service. */
export function useUploadMedia(uploaded: UploadMedia | null) {
  const begin = latestWins()
  const media = shallowRef(uploaded)
  /** What is not uploaded yet. */
  let file: File | null = null
  /** Shows the picked file, also once it is uploaded, so that the phone need not load it back. */
  const localUrl = ref('')
  /** Of the upload, from 0 to 1; null while nothing is on its way. */
  const progress = ref<number | null>(null)

  function showLocally(url: string): void {
    if (localUrl.value) URL.revokeObjectURL(localUrl.value)
    localUrl.value = url
  }
  let sending = new AbortController()
  onScopeDispose(() => {
    sending.abort()
    showLocally('')
  })

  /** Takes a file that can become an ad; otherwise gives the key of what is wrong, and all stays as it was. */
  async function take(picked: File): Promise<string> {
    const isCurrent = begin()
    const inspected = await inspectUploadMedia(picked)
    if ('problem' in inspected) return inspected.problem
    if (!isCurrent()) {
      URL.revokeObjectURL(inspected.media.url)
      return ''
    }
    media.value = inspected.media
    file = inspected.file
    showLocally(inspected.media.url)
    return ''
  }

  /** Brings to the service what is not there yet. */
  async function upload(): Promise<void> {
    if (!file || !media.value) return
    const send = media.value.kind === 'video' ? uploadVideo : uploadImage
    sending = new AbortController()
    progress.value = 0
    try {
      const { data } = await send(file, {
        silent: true,
        signal: sending.signal,
        onUploadProgress: ({ loaded, total }) => (progress.value = total ? loaded / total : 0),
      })
      media.value = { ...media.value, url: data.url }
      file = null
    } finally {
      progress.value = null
    }
  }

  return { media, localUrl, progress, take, upload, stop: () => sending.abort() }
}
