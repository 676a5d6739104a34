import { DEFAULT_IMAGE_MODEL, KMT_IMAGE_MODEL_IDS } from '@/generation/imageModels'

/** What a draft may say. */

export const CREATION_SCENES = [
  'promotion',
  'launch',
  'holiday',
  'menu',
  'product',
  'notice',
  'custom',
] as const
export type CreationScene = (typeof CREATION_SCENES)[number]

export const CREATION_RATIOS = ['9:16', '16:9', '1:1', '3:4', '4:3', '21:9'] as const
export type CreationRatio = (typeof CREATION_RATIOS)[number]
/** How displays stand and hang. */
export const MAIN_RATIOS = ['9:16', '16:9'] as const satisfies CreationRatio[]

export const OUTPUT_COUNTS = [1, 2, 3, 4] as const
export const VIDEO_DURATIONS = [5, 10, 15] as const
export type VideoDuration = (typeof VIDEO_DURATIONS)[number]
export const VIDEO_RESOLUTIONS = ['720p', '1080p'] as const
export type VideoResolution = (typeof VIDEO_RESOLUTIONS)[number]

export const MARKETS = ['hk', 'cn', 'overseas', 'mena'] as const
export type Market = (typeof MARKETS)[number]
/** Percent of the picture that stay free along its edges. */
export const SAFE_INSETS = [0, 5, 8, 10, 20] as const
export type SafeInset = (typeof SAFE_INSETS)[number]

export const ACCEPTED_IMAGE_MODELS: readonly string[] = [
  DEFAULT_IMAGE_MODEL,
  'poe-image',
  'doubao-seedream-5-0-260128',
  'gpt-image-2',
  ...KMT_IMAGE_MODEL_IDS,
]

export const MAX_ITEMS = 180
export const MAX_PAGES = 30
export const MAX_ITEMS_PER_PAGE = 10
export const MAX_IMAGES = 6
/** Everything that the generator looks at: uploads, products, characters, the logo and the scene. */
export const MAX_REFERENCE_IMAGES = 9
/** Of each kind. */
export const MAX_REFERENCE_FILES = 3

export const REFERENCE_VIDEO_TYPES = 'video/mp4,video/quicktime,video/webm'
export const REFERENCE_AUDIO_TYPES =
  'audio/mpeg,audio/mp4,audio/wav,audio/x-wav,audio/aac,audio/ogg,audio/webm'

export function isCreationScene(value: unknown): value is CreationScene {
  return CREATION_SCENES.some((scene) => scene === value)
}

export function isCreationRatio(value: unknown): value is CreationRatio {
  return CREATION_RATIOS.some((ratio) => ratio === value)
}
