import type { Orientation } from '@/core/media/orientation'
/** How a picture or film lies, once it is there; for the `load` and `loadedmetadata` of whatever shows it. */
export function loadedShape({ target }: Event): Orientation | undefined {
  const [width, height] =
    target instanceof HTMLVideoElement
      ? [target.videoWidth, target.videoHeight]
      : target instanceof HTMLImageElement
        ? [target.naturalWidth, target.naturalHeight]
        : [0, 0]
  if (!width || !height) return undefined
  return width > height ? 'landscape' : 'portrait'
}
