/*
 * Finds the pictures with which a work can be opened on the canvas. A saved layout is asked first,
 * then a current creation for its generated media, and last an upload for its own files. The first
 * source that applies decides, even if it yields an empty list.
 */
import { parseContentData, type Ad } from '@/core/api/adRecord'
import { asRecord, asText, asTexts } from '@/core/records'
import { currentCreation, isCarrier, listGeneratedMedia } from '../adContent'
import type { CanvasDoc } from './canvasDoc'
import { readCanvasEditorRecord } from './canvasRecord'

/** Stands for a document that has no picture yet. */
const DOCUMENT = 'canvas://doc'

function pictureOfRecord(work: Ad): string | null {
  const record = readCanvasEditorRecord(work)
  if (!record) return null
  const { media } = asRecord(parseContentData(work).creationUpload)
  const drawn = record.doc.layers.find((layer) => layer.type === 'image' && layer.src)
  // The uploaded picture goes before the first filled image layer. The placeholder keeps the
  // result non-empty, so a layout of nothing but texts still counts as a source.
  return asText(asRecord(media).url).trim() || (drawn?.type === 'image' ? drawn.src : DOCUMENT)
}

function uploadedPictures(work: Ad): string[] {
  const { creationUpload, refVideos, images } = parseContentData(work)
  const { kind, url } = asRecord(asRecord(creationUpload).media)
  const picture = asText(url).trim()
  if (kind === 'image' && picture) return [picture]
  // Reference films mark an upload without a media record as a film, so its images are not
  // offered.
  return kind === 'video' || asTexts(refVideos).length ? [] : asTexts(images)
}

/** The addresses of all pictures in a document, the rearmost first. */
export function picturesIn({ backgroundImage, layers }: CanvasDoc): string[] {
  const images = layers.filter((layer) => layer.type === 'image')
  return [...(backgroundImage ? [backgroundImage] : []), ...images].map(({ src }) => src)
}

/** The pictures of a work that the canvas can open; a film has none. */
export function getCanvasImageSources(work: Ad): string[] {
  if (!work.id || isCarrier(work)) return []
  const own = pictureOfRecord(work)
  if (own) return [own]
  if (currentCreation(work)) {
    const media = listGeneratedMedia(work)
    // One film empties the whole list, even with pictures beside it.
    return media.some(({ type }) => type === 'video') ? [] : media.map(({ url }) => url)
  }
  return work.adType === 'upload' ? uploadedPictures(work) : []
}

export function canOpenInCanvas(work: Ad): boolean {
  // The record is asked for separately because a carrier lists no pictures even when it has a
  // layout.
  return Boolean(work.id) && (readCanvasEditorRecord(work) !== null || getCanvasImageSources(work).length > 0)
}
