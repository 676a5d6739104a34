import {
  address,
  addressOrNone,
  anyOf,
  currency,
  flag,
  having,
  kindBy,
  language,
  listOf,
  number,
  oneOf,
  record,
  text,
  whole,
  type Check,
} from '../core/checks'

export const ratio = oneOf('9:16', '16:9', '1:1', '3:4', '4:3', '21:9')
export const outputType = oneOf('image', 'video')

const addresses = listOf(address)
const amountOrNone = anyOf(number(), oneOf(null))
const anything: Check = () => null

/** As the library listed it, with whatever else it has. */
export const character = having({
  source: oneOf('official', 'personal'),
  id: whole(1),
  name: text(),
  url: address,
})

const item = record(
  {
    key: text({ min: 1 }),
    name: text(),
    specification: text(),
    category: text(),
    image: addressOrNone,
    description: text(),
    showDescription: flag,
    price: record({
      mode: oneOf('unknown', 'store', 'hidden', 'custom'),
      amount: amountOrNone,
      storeAmount: amountOrNone,
    }),
  },
  { productId: whole(1), categoryId: whole(), storeId: whole() },
)

const template = record(
  {
    key: text({ min: 1 }),
    kind: oneOf('image', 'menu', 'video', 'layout'),
    name: text(),
    style: text(),
    templateId: whole(),
    count: whole(),
    script: text(),
  },
  {
    revision: whole(1),
    covers: having({}),
    officialCharacterId: whole(1),
    officialCharacterAvailable: flag,
  },
)

const backdrop = kindBy('source', {
  library: record({ source: text(), id: whole(1), code: text(), names: having({}), url: address }),
  upload: record({ source: text(), url: address, name: text({ max: 100 }) }),
  template: record({ source: text() }),
})

const origin = { id: whole(1), ratio, outputType }

/**
 * What the chat and the templates both work on. The merchant may leave it unfinished: whether its settings will do is only
 * asked when something is made of it.
 */
export const draft = record(
  {
    schemaVersion: oneOf(2),
    method: oneOf('ai', 'template'),
    mode: oneOf('image', 'video', 'remix'),
    outputType,
    name: text({ max: 200 }),
    storeId: whole(),
    scene: oneOf('promotion', 'launch', 'holiday', 'menu', 'product', 'notice', 'custom'),
    theme: text(),
    facts: text(),
    timing: text(),
    style: text(),
    requirements: text(),
    sellingPoints: text(),
    products: listOf(having({})),
    items: listOf(item),
    itemsPerPage: anything,
    images: addresses,
    imageRoles: having({}),
    reference: addressOrNone,
    characters: listOf(character),
    logo: addressOrNone,
    showStoreName: flag,
    imageFit: oneOf('contain', 'cover'),
    renderMode: oneOf('ai_compose'),
    currency,
    language,
    ratio,
    videoDuration: oneOf(5, 10, 15),
    generateAudio: flag,
    videoResolution: oneOf('720p', '1080p'),
    refVideos: addresses,
    refAudios: addresses,
    template: anyOf(template, oneOf(null)),
    templateCharacterSelection: record({ templateKey: text(), automaticKey: anyOf(text(), oneOf(null)) }),
    messages: listOf(having({ text: text(), role: oneOf('user', 'assistant'), at: text() })),
    parentAdId: whole(),
    revision: whole(1),
    ancestors: listOf(record({ ...origin, revision: whole(1) })),
  },
  {
    brandStoreId: whole(1),
    imageNotes: having({}),
    referenceDurations: having({}),
    outputCount: anything,
    market: text(),
    safeInset: anything,
    backdrop,
    imageModel: text(),
    dialogue: having({ version: oneOf(1) }),
    legacy: record({ reviewed: flag }),
    creativeId: whole(1),
    derivedFrom: record(origin),
  },
)
