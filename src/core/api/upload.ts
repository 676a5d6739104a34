import { apiClient, type ApiRequestOptions } from '@/core/http/client'

const MINUTE = 60_000

function upload(path: string, file: Blob, options: ApiRequestOptions) {
  const form = new FormData()
  form.append('file', file)
  return apiClient.post<{ url: string }>(path, form, options)
}

export function uploadImage(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/image', file, { timeout: 10 * MINUTE, ...options })
}

export function uploadVideo(file: Blob, options?: ApiRequestOptions) {
  return upload('/upload/video', file, { timeout: 60 * MINUTE, ...options })
}

export function uploadAudio(file: Blob) {
  return upload('/upload/audio', file, { timeout: MINUTE })
}
