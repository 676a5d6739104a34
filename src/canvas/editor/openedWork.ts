/*
 * Builds the source that the canvas opens for a new work, either blank or from a catalog template.
 * A template's document is parsed and normalized first, then turned into a sample, and only then
 * are the store's places filled. The name is looked up on its own, through a fixed order of
 * languages.
 */
import { createBlankCanvasDoc } from '@/ads/canvas/newCanvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import type { Store } from '@/core/api/stores'
import type { LocaleCode } from '@/core/messages/catalog'
import { asText, fromJson, isId } from '@/core/records'
import { textIn, type CanvasTemplate } from '@/templates/catalog/rows'
import type { CanvasWorkSource } from '../ad/canvasWorkSource'
import { asSample, fillStorePlaces, type SlotStore } from '../ad/productSlots'

/**
 * Spread first in both kinds of new work, so fields named after it win.
 */
const FIRST = { sourceAdId: 0, parentAdId: 0, revision: 1, storeId: 0 }

export function blankWork(): CanvasWorkSource {
  return { ...FIRST, doc: createBlankCanvasDoc(), sourceKind: 'upload', workName: '' }
}

/** Which of a template's names stands in for a missing one. */
const NAMES: Record<LocaleCode, readonly LocaleCode[]> = {
  ar: ['ar', 'en-US', 'zh-HK', 'zh-CN'],
  'en-US': ['en-US', 'zh-HK', 'zh-CN'],
  'zh-CN': ['zh-CN', 'zh-HK', 'en-US'],
  'zh-HK': ['zh-HK', 'zh-CN', 'en-US'],
}

export const asSlotStore = ({ name, logoUrl }: Store): SlotStore => ({ name, logo: logoUrl ?? '' })

/** A new work from a template, with the store's name and logo in it; null for one that the canvas cannot open. */
export function workOfTemplate(
  template: CanvasTemplate,
  locale: LocaleCode,
  store: Store | null,
): CanvasWorkSource | null {
  const { id, code, docJson } = template
  // Normalizing gives nothing for an unreadable document, and the next line then stops before
  // anything is built on it.
  const stored = normalizeCanvasDoc(fromJson(docJson))
  if (!isId(id) || !stored) return null
  const doc = asSample(stored)
  // '3' becomes 3; a text that is no number becomes NaN, which fails `revision > 0`, so the field
  // is left out altogether.
  const revision = Number(template.revision)
  return {
    ...FIRST,
    doc: store ? fillStorePlaces(doc, asSlotStore(store)) : doc,
    sourceKind: 'canvas_template',
    sourceTemplateId: id,
    templateKey: `canvas--${id}`,
    ...(revision > 0 && { templateRevision: revision }),
    workName:
      NAMES[locale].map((each) => textIn(template, 'name', each)).find(Boolean) ?? asText(code).trim(),
  }
}
