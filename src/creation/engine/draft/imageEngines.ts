import { t } from '@/core/messages/catalog'
import { DEFAULT_IMAGE_MODEL, KMT_IMAGE_MODELS } from '@/generation/imageModels'

/** For administrators: which model draws the picture. */
export function imageEngineOptions(): { value: string; label: string }[] {
  return [
    { value: DEFAULT_IMAGE_MODEL, label: t('creatorFlow.engineDefault') },
    ...KMT_IMAGE_MODELS.filter(({ limit }) => !limit).map(({ value, name }) => ({
      value,
      label: t('adEdit.kmtModel', { name }),
    })),
    { value: 'poe-image', label: t('adEdit.imgModelPoe') },
    { value: 'doubao-seedream-5-0-260128', label: 'Seedream 5.0 Lite' },
    { value: 'gpt-image-2', label: t('adEdit.imgModelGptImage2') },
  ]
}
