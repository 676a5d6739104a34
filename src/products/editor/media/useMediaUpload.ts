import { ref } from 'vue'
import { uploadImage, uploadVideo } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import type { ProductMediaItem } from '../../productRecord'
import { checkMediaBatch, mediaKindOfFile, probeVideoDuration, PRODUCT_VIDEO_MAX_SECONDS } from './mediaFiles'

/** Ends an upload before anything is added. The message is the key of what the merchant reads. */
class Refusal extends Error {}

async function checkVideo(file: File): Promise<void> {
  const seconds = await probeVideoDuration(file)
  if (seconds === 'timeout') throw new Refusal('prod.videoTimeout')
  if (seconds === 'unplayable' || !Number.isFinite(seconds) || seconds <= 0)
    throw new Refusal('prod.videoUnplayable')
  if (seconds > PRODUCT_VIDEO_MAX_SECONDS) throw new Refusal('prod.videoTooLong')
}

async function preparePhoto(file: File): Promise<File> {
  const photo = await prepareImageFile(file, { verifyDecode: true })
  if (photo.ok) return photo.file
  throw new Refusal(photo.problem === 'type' ? 'prod.mediaTypeInvalid' : imageProblemKey(photo.problem))
}

async function send(type: ProductMediaItem['type'], file: File): Promise<ProductMediaItem> {
  const upload = type === 'video' ? uploadVideo : uploadImage
  const { data } = await upload(file, { silent: true })
  return { type, url: data.url }
}

/** Takes picked photos and films all together, or none of them. */
export function useMediaUpload(onChange: (uploading: boolean) => void) {
  const begin = latestWins()
  const isUploading = ref(false)
  /** The key of what went wrong. */
  const error = ref('')

  function change(uploading: boolean): void {
    isUploading.value = uploading
    onChange(uploading)
  }

  /** The media in the order in which they were picked; null when nothing is to be added. */
  async function upload(files: readonly File[], present: number): Promise<ProductMediaItem[] | null> {
    const problem = checkMediaBatch(files, present)
    if (problem) {
      error.value = problem
      return null
    }
    const isCurrent = begin()
    /** The next step is only for the merchant who picked the files, and as long as the rail stands. */
    async function step<T>(work: Promise<T>): Promise<T> {
      const result = await work
      if (!isCurrent()) throw new Error('nobody waits for it')
      return result
    }
    const picked = files.map((file) => ({ file, type: mediaKindOfFile(file) ?? 'image' }))
    error.value = ''
    change(true)
    try {
      // All of them are known to be good before the first is sent.
      for (const { file, type } of picked) if (type === 'video') await step(checkVideo(file))
      for (const item of picked) if (item.type === 'image') item.file = await step(preparePhoto(item.file))
      const added: ProductMediaItem[] = []
      for (const { file, type } of picked) added.push(await step(send(type, file)))
      return added
    } catch (failure) {
      if (isCurrent()) error.value = failure instanceof Refusal ? failure.message : 'prod.uploadFailed'
      return null
    } finally {
      if (isCurrent()) change(false)
    }
  }

  return { isUploading, error, upload }
}
