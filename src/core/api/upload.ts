import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, asText } from '@/core/records'

const MINUTE = 60_000

/** Where the file is kept. Without an address it is nowhere. */
function readUploaded(value: unknown): { url: string } | null {
  const url = asText(asRecord(value).url)
  return url ? { url } : null
}

function upload(path: string, file: Blob, options: ApiRequestOptions) {
  const form = new FormData()
  form.append('file', file)
  // Only a call that is listened to knows when it has come to a stop.
  return readAnswer(apiClient.post(path, form, { onUploadProgress() {}, ...options }), readUploaded)
}

export function uploadImage(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/image', file, { timeout: 10 * MINUTE, ...options })
}

/** The service may still be storing a film when all of it has arrived. */
export function uploadVideo(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/video', file, { timeout: 60 * MINUTE, answerTimeout: 5 * MINUTE, ...options })
}

export function uploadAudio(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/audio', file, { timeout: MINUTE, ...options })
}
