import {
  address,
  addressOrNone,
  both,
  currency,
  flag,
  kindBy,
  language,
  listOf,
  number,
  oneOf,
  record,
  text,
  trimmed,
  whole,
  type Check,
} from '../core/checks'
import { outputType, ratio } from './draftCheck'

const characterRefs = listOf(record({ source: oneOf('official', 'personal'), id: whole(1) }))
const addresses = (max: number) => listOf(address, max)

const product = record(
  {
    name: text({ min: 1 }),
    description: text(),
    category: text(),
    price: oneOf(0),
    imageUrl: addressOrNone,
    displayLines: listOf(text({ min: 1 })),
  },
  { productId: whole(1), priceMode: oneOf('store', 'hidden', 'custom'), priceAmount: number() },
)

const backdrop = kindBy('source', {
  library: record({ source: text(), id: whole(1) }),
  upload: record({ source: text(), url: address }),
  template: record({ source: text() }),
})

const MODELS = [
  ...['', 'poe-image', 'gpt-image-2', 'doubao-seedream-5-0-260128'],
  ...['gpt-image-2', 'gpt-image-2.5-sunburst', 'gpt-image-2.5-flare', 'gpt-image-2.5'].map(
    (name) => `kmt/${name}`,
  ),
  ...['kmt/doubao-seedream-5.0-pro', 'kmt/doubao-seedream-5.0-flash'],
]

const submission = {
  requestId: text({ min: 1, max: 80 }),
  conversationId: text({ min: 1 }),
  messageId: text({ min: 1 }),
}

const brief = {
  requestId: submission.requestId,
  creationVersion: oneOf(2),
  products: listOf(product, 180),
  storeName: text(),
  showStoreName: flag,
  style: text({ min: 1 }),
  size: oneOf('vertical', 'horizontal'),
  customText: text(),
  overlayText: text(),
  imageUrls: addresses(9),
  imageRoles: listOf(text({ min: 1 })),
  outputType,
  characterRefs,
  storeLogoUrl: addressOrNone,
  generationStyle: oneOf('menu', 'free'),
  imageModel: oneOf(...MODELS),
  imageSize: ratio,
  imageResolution: oneOf('2k'),
  itemsPerPage: whole(0, 10),
  showFields: listOf(oneOf('name'), 1),
  language,
  currency,
}

const settings = {
  ...submission,
  headline: text(),
  sellingPoints: text(),
  market: oneOf('hk', 'cn', 'overseas', 'mena'),
  safeInset: oneOf(0, 5, 8, 10, 20),
  backdrop,
  templateKey: text({ min: 1 }),
  templateRevision: whole(1),
}

const film = {
  videoModel: oneOf('doubao-seedance-2-0-260128'),
  videoRatio: ratio,
  videoResolution: oneOf('720p', '1080p'),
  videoDuration: oneOf(5, 10, 15),
  generateAudio: flag,
  refVideoUrls: addresses(3),
  refAudioUrls: addresses(3),
}

/** Each picture has a role. */
const asManyRoles: Check = (value) => {
  const { imageUrls, imageRoles } = value as { imageUrls: unknown[]; imageRoles: unknown[] }
  return imageUrls.length === imageRoles.length ? null : 'imageRoles'
}

const creation = kindBy('outputType', {
  image: record(brief, settings),
  video: record({ ...brief, ...film }, { ...settings, videoScriptTemplateId: whole(1) }),
})

const none = oneOf('')
const noneOf = listOf(() => '', 0)

const ofCharacter = record(
  {
    products: noneOf,
    storeName: none,
    style: oneOf('', 'cartoon', 'anime', 'realistic', 'chibi', 'guochao', '3d'),
    size: oneOf('vertical'),
    customText: trimmed(500),
    imageUrls: addresses(6),
    imageRoles: listOf(text({ min: 1 })),
    characterRefs,
    outputType: oneOf('image'),
    imageModel: none,
    imageSize: oneOf('3:4'),
    imageResolution: none,
    videoModel: none,
    videoDuration: oneOf(0),
    videoRatio: none,
    videoResolution: none,
    generateAudio: oneOf(false),
    refVideoUrls: noneOf,
    refAudioUrls: noneOf,
    generationStyle: text(),
    storeLogoUrl: none,
    overlayText: none,
    itemsPerPage: oneOf(0),
    language,
    currency,
  },
  { requestId: submission.requestId },
)

/** What the AI is asked for, by the type of the ad. */
export const pictureRequests = new Map([
  ['classic', both(creation, asManyRoles)],
  ['character', both(ofCharacter, asManyRoles)],
])
export const layoutRequests = new Map([['template_image', record({ overridePrompt: text() }, submission)]])
