export interface VideoMetadata {
  width: number
  height: number
  /** Seconds; not always a number that can be used. */
  duration: number
}

/** Asks a video for its size and length alone: nothing of it is played, and nothing stays loaded. */
export function probeVideoMetadata(
  url: string,
  signal?: AbortSignal,
  patience = 12_000,
): Promise<VideoMetadata | 'error' | 'timeout'> {
  return new Promise((resolve) => {
    const video = document.createElement('video')
    const listening = new AbortController()
    const settle = (result: VideoMetadata | 'error' | 'timeout') => {
      clearTimeout(timer)
      listening.abort()
      releaseVideo(video)
      resolve(result)
    }
    const timer = setTimeout(settle, patience, 'timeout')
    const { signal: until } = listening
    const read = () =>
      settle({ width: video.videoWidth, height: video.videoHeight, duration: video.duration })
    video.addEventListener('loadedmetadata', read, { signal: until })
    video.addEventListener('error', () => settle('error'), { signal: until })
    signal?.addEventListener('abort', () => settle('error'), { signal: until })
    video.preload = 'metadata'
    video.muted = true
    video.src = url
  })
}

/** An element that is merely dropped goes on loading for a while. */
export function releaseVideo(video: HTMLVideoElement): void {
  video.pause()
  video.removeAttribute('src')
  video.load()
}

/** An iPhone shows no picture of a film before it plays, unless it is asked for a moment of it. */
export function withFirstFrame(url: string): string {
  return `${url}#t=0.001`
}
