/*
 * Decides which ads may be created or saved, and names the field that is wrong. A check returns
 * null for a good value or else the path to the fault, where an empty path means the value itself.
 * Ads are first told apart by adType, then their shape is checked, and then a second check
 * compares the places that repeat the same fact. Those second checks cast the value without
 * testing it, so they must come after the shape check within both. A record refuses fields it does
 * not list, while having lets others through.
 */
import {
  address,
  addressOrNone,
  both,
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
  trimmed,
  whole,
  type Check,
} from '../core/checks'
import { character, draft, outputType, ratio } from './draftCheck'

/** What an ad is created and saved with. */
export interface AdPayload {
  name: string
  adType: string
  aspectRatio: string
  storeId?: number
  coverUrl?: string
  contentData: unknown
  templateKey?: string
  templateRevision?: number
  templateId?: number
  templateData?: unknown
}
/**
 * Sending the same requestId again gives back the ad it made the first time. Of the kinds below,
 * only an upload accepts a parentAdId next to its other fields.
 */
export type NewAd = AdPayload & { requestId?: string; parentAdId?: number }

const named = { name: trimmed(200), adType: text() }
const request = { requestId: text({ min: 1, max: 80 }) }
const ofTemplate = { templateKey: text({ min: 1, max: 200 }), templateRevision: whole(1) }

const slot = record({
  productId: whole(),
  imageIndex: whole(),
  showFields: listOf(text()),
  snapshot: record(
    { name: text(), imageUrl: addressOrNone, displayLines: listOf(text()), priceMode: text() },
    { priceAmount: number() },
  ),
})

/**
 * The templateData of a template_image. It is strict except for backdrop, which needs a source but
 * may hold more.
 */
const layout = record(
  {
    version: oneOf(2),
    slots: listOf(slot),
    style: text(),
    topLabel: text(),
    bottomText: text(),
    showLogo: flag,
    logoUrl: addressOrNone,
    storeId: whole(),
    language,
    currency,
    imageFit: oneOf('contain', 'cover'),
    genMode: oneOf('ai_compose'),
    imageModel: text(),
    imageResolution: oneOf('2k'),
    characterRefs: listOf(character),
  },
  { market: text(), safeInset: whole(), backdrop: having({ source: text() }) },
)

/**
 * The store is named here, in contentData and in the draft, and the ratio and output type twice
 * each; sameDraft makes sure that they agree.
 */
const creation = {
  ...named,
  storeId: whole(),
  aspectRatio: ratio,
  contentData: record({ storeId: whole(), outputType, creation: draft }),
}

interface Creation extends AdPayload {
  contentData: { storeId: number; outputType: string; creation: Record<string, unknown> }
}

/** The ad says of its draft what the draft says itself. */
const sameDraft: Check = (value) => {
  const { storeId, aspectRatio, contentData } = value as Creation
  const { creation } = contentData
  // The first difference is the one reported. An ad that says store 11 over a draft with store 0
  // fails with 'storeId'.
  if (aspectRatio !== creation.ratio) return 'aspectRatio'
  if (storeId !== creation.storeId || storeId !== contentData.storeId) return 'storeId'
  return contentData.outputType === creation.outputType ? null : 'contentData.outputType'
}

/** These two can be saved again; all others only become newer versions. */
const creations = (more: Readonly<Record<string, Check>>) => ({
  classic: both(record(creation, { ...ofTemplate, ...more }), sameDraft),
  template_image: both(
    record({ ...creation, templateId: whole(1), templateData: layout }, { ...ofTemplate, ...more }),
    sameDraft,
  ),
})

const size = { width: whole(1), height: whole(1) }
/**
 * An image may leave its duration out or send 0. A video must have one, and 60 seconds is the
 * longest: 61 is refused.
 */
const medium = kindBy('kind', {
  image: record({ kind: text(), url: address, ...size }, { duration: oneOf(0) }),
  video: record({ kind: text(), url: address, ...size, duration: whole(0, 60) }),
})

/** Nobody else can open a picture that only stands in the merchant's browser. */
const sharedDocument: Check = (value) =>
  /"src":"\s*(blob|data):/i.test(JSON.stringify(value))
    ? ''
    : having({ version: oneOf(1), ...size, layers: listOf(having({ type: text() })) })(value)

/**
 * The document is searched as JSON text, so a blob or data picture is found however deep its layer
 * lies. Other properties of the document and its layers are let through unchecked.
 */
const canvas = record(
  { version: oneOf(1), sourceKind: oneOf('ai', 'canvas_template', 'upload'), doc: sharedDocument },
  { ...ofTemplate, sourceAdId: whole(1), sourceTemplateId: whole(1), regeneratePath: text() },
)

/**
 * Inside creationUpload a parentAdId of 0 is allowed, but at the top the field is either left out
 * or at least 1. The aspect ratio is any text here because sameMedium works out what it has to be.
 */
const upload = record(
  {
    ...named,
    storeId: whole(),
    aspectRatio: text(),
    coverUrl: addressOrNone,
    contentData: record(
      {
        creationUpload: record({ version: oneOf(2), media: medium, parentAdId: whole(), revision: whole(1) }),
      },
      { images: listOf(address), refVideos: listOf(address), library: having({}), canvasEditor: canvas },
    ),
  },
  { ...request, ...ofTemplate, parentAdId: whole(1) },
)

interface Upload extends AdPayload {
  contentData: {
    creationUpload: { media: { kind: string; url: string; width: number; height: number } }
    images?: string[]
    refVideos?: string[]
    canvasEditor?: object
  }
}

/** The medium is named in several places. */
const sameMedium: Check = (value) => {
  const { coverUrl, aspectRatio, contentData } = value as Upload
  const { images, refVideos, canvasEditor, creationUpload } = contentData
  const { kind, url, width, height } = creationUpload.media
  const isImage = kind === 'image'
  // An image is its own cover. A video has none, so its coverUrl must be empty.
  if (coverUrl !== (isImage ? url : '')) return 'coverUrl'
  // Only the first entry has to be the medium; further addresses may follow it.
  if ((isImage ? images : refVideos)?.[0] !== url)
    return isImage ? 'contentData.images' : 'contentData.refVideos'
  // A plain upload gives its pixels as they are: 800 by 600 is "800:600", and "4:3" is refused. A
  // canvas picture gives its orientation, so 1920 by 1080 is "16:9", and a square one counts as
  // "9:16".
  const shape = canvasEditor ? (width > height ? '16:9' : '9:16') : `${width}:${height}`
  return aspectRatio === shape ? null : 'aspectRatio'
}

/**
 * Both the ratio and the image size can only be 3:4, so no second check has to compare them.
 */
const ofCharacter = record(
  {
    ...named,
    aspectRatio: oneOf('3:4'),
    contentData: record({
      characterRefs: listOf(character, 1),
      customText: trimmed(500),
      images: listOf(address, 6),
      imageSize: oneOf('3:4'),
    }),
  },
  request,
)

/** Of what the phone uploads as it is, only the medium's address tells whether it stands already. */
const idOfCanvas: Check = (value) => {
  const { requestId, contentData } = value as Upload & NewAd
  // A requestId is optional for canvas pictures and refused for all other uploads.
  return requestId === undefined || contentData.canvasEditor ? null : 'requestId'
}

export const newAd = kindBy('adType', {
  ...creations(request),
  upload: both(both(upload, idOfCanvas), sameMedium),
  character: ofCharacter,
})
/**
 * With nothing added, a save that carries a requestId is refused, and so are the types upload and
 * character, under 'adType'.
 */
export const savedAd = kindBy('adType', creations({}))
