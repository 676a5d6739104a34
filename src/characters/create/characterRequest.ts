import { currentLocale } from '@/core/messages/catalog'
import { getCurrency } from '@/core/format/money'
import { normalizeGenerationLanguage } from '@/generation/generationLanguages'
import type { CharacterBrief } from './characterDraft'

/** The ad that carries the generation. Nobody sees it in the library of ads. */
export function characterAd({ name, official, photos, prompt }: CharacterBrief & { name: string }) {
  return {
    name,
    adType: 'character',
    aspectRatio: '3:4',
    contentData: {
      characterRefs: official ? [official] : [],
      customText: prompt.trim(),
      images: [...photos],
      imageSize: '3:4',
    },
  }
}

/** What the AI is asked for. It reads the roles of the pictures in these words, whatever the language. */
export function characterRequest({ official, photos, style, prompt }: CharacterBrief, requestId: string) {
  const references = photos.map((url, index) => ({ url, role: `用户参考图 ${index + 1}` }))
  if (official) {
    const { referenceUrl, url, name } = official
    references.push({ url: referenceUrl || url, role: `Character reference: ${name}` })
  }
  return {
    products: [],
    storeName: '',
    style,
    size: 'vertical',
    customText: prompt.trim(),
    imageUrls: references.map(({ url }) => url),
    imageRoles: references.map(({ role }) => role),
    characterRefs: official ? [{ source: official.source, id: official.id }] : [],
    outputType: 'image',
    imageModel: '',
    imageSize: '3:4',
    imageResolution: '',
    videoModel: '',
    videoDuration: 0,
    videoRatio: '',
    videoResolution: '',
    generateAudio: false,
    refVideoUrls: [],
    refAudioUrls: [],
    generationStyle: 'character',
    storeLogoUrl: '',
    overlayText: '',
    itemsPerPage: 0,
    language: normalizeGenerationLanguage(currentLocale()),
    currency: getCurrency(),
    requestId,
  }
}
