import { apiClient, type ApiRequestOptions } from '@/core/http/client'

const MINUTE = 60_000

function upload(path: string, file: Blob, options: ApiRequestOptions) {
  const form = new FormData()
  form.append('file', file)
  // Only a call that is listened to knows when it has come to a stop.
  return apiClient.post<{ url: string }>(path, form, { onUploadProgress() {}, ...options })
}

export function uploadImage(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/image', file, { timeout: 10 * MINUTE, ...options })
}

/** The service may still be storing a film when all of it has arrived. */
export function uploadVideo(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/video', file, { timeout: 60 * MINUTE, answerTimeout: 5 * MINUTE, ...options })
}

export function uploadAudio(file: Blob) {
  return upload('/upload/audio', file, { timeout: MINUTE })
}
