import { parseContentData, type Ad } from '@/core/api/adRecord'
import { asNumber, asRecord, asText, oneOf } from '@/core/records'
import type { CanvasDoc } from './canvasDoc'
import { normalizeCanvasDoc } from './readCanvasDoc'

/** Where a work made by hand began. */
export interface CanvasOrigin {
  /** "upload" stands for a blank canvas, too. */
  sourceKind: 'ai' | 'canvas_template' | 'upload'
  sourceAdId?: number
  sourceTemplateId?: number
  templateKey?: string
  templateRevision?: number
  /** The page on which the work can be generated anew, with its query. */
  regeneratePath?: string
}

/** What the canvas editor saves with a work, so that it can be opened there again. */
export interface CanvasEditorRecord extends CanvasOrigin {
  version: 1
  doc: CanvasDoc
}

/** An origin without the fields that say nothing. */
export function tidyOrigin(origin: CanvasOrigin): CanvasOrigin {
  const { sourceKind, sourceAdId, sourceTemplateId, templateRevision = 0, regeneratePath } = origin
  const templateKey = origin.templateKey?.trim() || (sourceTemplateId && `canvas--${sourceTemplateId}`)
  return {
    sourceKind,
    ...(sourceAdId && { sourceAdId }),
    ...(sourceTemplateId && { sourceTemplateId }),
    ...(templateKey && { templateKey }),
    ...(Number.isInteger(templateRevision) && templateRevision > 0 && { templateRevision }),
    ...(regeneratePath && { regeneratePath }),
  }
}

export function readCanvasEditorRecord(work: Pick<Ad, 'contentData'>): CanvasEditorRecord | null {
  const stored = asRecord(parseContentData(work).canvasEditor)
  const doc = stored.version === 1 && normalizeCanvasDoc(stored.doc)
  if (!doc) return null
  const regeneratePath = asText(stored.regeneratePath)
  const origin = tidyOrigin({
    sourceKind: oneOf(['ai', 'canvas_template'], stored.sourceKind) ?? 'upload',
    sourceAdId: Math.max(0, asNumber(stored.sourceAdId)),
    sourceTemplateId: Math.max(0, asNumber(stored.sourceTemplateId)),
    templateKey: asText(stored.templateKey),
    templateRevision: asNumber(stored.templateRevision),
    regeneratePath: regeneratePath.startsWith('/create/') ? regeneratePath : '',
  })
  return { version: 1, ...origin, doc }
}

/** A picture or film that the merchant brought along. What the canvas made is stored as an upload, too. */
export function isUploadedWork(work: Ad): boolean {
  return work.adType === 'upload' && !readCanvasEditorRecord(work)
}
