/** Leaves the choice to the service. */
export const DEFAULT_IMAGE_MODEL = ''

export const SEEDREAM_PRO_MODEL_ID = 'doubao-seedream-5-0-pro-260628'

/** Image models that the service reaches through KMT. */
export const KMT_IMAGE_MODEL_IDS = [
  'kmt/gpt-image-2',
  'kmt/gpt-image-2.5-sunburst',
  'kmt/gpt-image-2.5-flare',
  'kmt/doubao-seedream-5.0-pro',
  'kmt/doubao-seedream-5.0-flash',
  'kmt/gpt-image-2.5',
] as const

export interface ImageModelEntry {
  value: (typeof KMT_IMAGE_MODEL_IDS)[number]
  name: string
  resolutions: readonly ('1k' | '2k' | '4k')[]
  /** Nobody can choose such a model, but who has it keeps it. */
  limit?: string
}

export const KMT_IMAGE_MODELS: readonly ImageModelEntry[] = [
  { value: 'kmt/gpt-image-2', name: 'GPT-Image 2', resolutions: ['1k', '2k', '4k'] },
  { value: 'kmt/gpt-image-2.5-sunburst', name: 'GPT-Image 2.5 Sunburst', resolutions: ['1k', '2k'] },
  { value: 'kmt/gpt-image-2.5-flare', name: 'GPT-Image 2.5 Flare', resolutions: ['1k', '2k'] },
  { value: 'kmt/doubao-seedream-5.0-pro', name: 'Seedream 5.0 Pro', resolutions: ['1k', '2k'] },
  { value: 'kmt/doubao-seedream-5.0-flash', name: 'Seedream 5.0 Flash', resolutions: ['1k', '2k'] },
  { value: 'kmt/gpt-image-2.5', name: 'GPT-Image 2.5', resolutions: ['1k'], limit: 'V25' },
]
