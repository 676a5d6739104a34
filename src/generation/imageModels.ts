/** Image models that the service reaches through KMT. */
export const KMT_IMAGE_MODEL_IDS = [
  'kmt/gpt-image-2',
  'kmt/gpt-image-2.5-sunburst',
  'kmt/gpt-image-2.5-flare',
  'kmt/doubao-seedream-5.0-pro',
  'kmt/doubao-seedream-5.0-flash',
  'kmt/gpt-image-2.5',
] as const

export const SEEDREAM_PRO_MODEL_ID = 'doubao-seedream-5-0-pro-260628'
