/*
 * Checks that a saved layout is read back with only its usable fields, and which pictures a work
 * offers to the canvas. `canvas` builds content with a valid record that a row can spoil by
 * overriding a field, and `work` wraps content into a work.
 */
import { expect, it } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { canOpenInCanvas, getCanvasImageSources } from './canvasPictures'
import { readCanvasEditorRecord } from './canvasRecord'
import { createArtworkDoc, createBlankCanvasDoc } from './newCanvasDoc'

const doc = createBlankCanvasDoc()
const work = (contentData: unknown, more: Partial<Ad> = {}): Ad => ({
  id: 5,
  name: 'Lunch',
  contentData,
  ...more,
})
const canvas = (fields: object = {}) => ({ canvasEditor: { version: 1, doc, ...fields } })

it('reads how a work was laid out, keeping only what holds', () => {
  // An unknown source kind turns into `upload`, the text `7` into a number, and revision 2.5 is
  // dropped for not being whole. The path is dropped, too, as it does not start with `/create/`.
  // Without a stored key, template 12 gives `canvas--12`.
  const stored = { sourceKind: 'paper', sourceAdId: '7', sourceTemplateId: 12, templateRevision: 2.5 }
  expect(
    readCanvasEditorRecord(work(JSON.stringify(canvas({ ...stored, regeneratePath: '/ad/3' })))),
  ).toEqual({
    version: 1,
    sourceKind: 'upload',
    sourceAdId: 7,
    sourceTemplateId: 12,
    templateKey: 'canvas--12',
    doc,
  })
})

// The record and the document inside it carry versions of their own, and either one being wrong
// rejects the layout.
it.each([canvas({ version: 2 }), canvas({ doc: { ...doc, version: 2 } }), {}])(
  'finds no layout in %j',
  (content) => {
    expect(readCanvasEditorRecord(work(content))).toBeNull()
  },
)

const upload = (kind: string | undefined, url: string) => ({ creationUpload: { media: { kind, url } } })
const creation = { schemaVersion: 2, method: 'ai' }

// The first three rows step down through the sources of a layout: its uploaded picture, a picture
// drawn on it, then the placeholder address.
it.each<[string, unknown, Partial<Ad>, string[]]>([
  ['the picture of a layout', { ...canvas(), ...upload('image', ' a.png ') }, {}, ['a.png']],
  ['the first picture on it', canvas({ doc: createArtworkDoc({ src: 'b.png' }) }), {}, ['b.png']],
  ['the layout itself, without any', canvas(), {}, ['canvas://doc']],
  ['all that AI made', { creation, generated: { imageUrls: ['a', 'b', 'c'] } }, {}, ['a', 'b', 'c']],
  ['nothing beside a film', { creation, generated: { imageUrls: ['a'], videoUrls: ['v'] } }, {}, []],
  ['an upload', upload('image', 'a.png'), { adType: 'upload' }, ['a.png']],
  ['an earlier upload', { images: [' ', 'a.png'] }, { adType: 'upload' }, ['a.png']],
  ['nothing of an uploaded film', { ...upload('video', 'v'), images: ['a'] }, { adType: 'upload' }, []],
  ['nothing of an earlier one', { images: ['a'], refVideos: ['v'] }, { adType: 'upload' }, []],
  ['nothing of a work of an earlier release', { images: ['a'] }, { adType: 'classic' }, []],
  ['nothing of a character', { images: ['a'] }, { adType: 'character' }, []],
])('opens %s', (_, content, more, pictures) => {
  const opened = work(content, more)
  expect(getCanvasImageSources(opened)).toEqual(pictures)
  // Here a work opens exactly when it has pictures; the placeholder counts as one.
  expect(canOpenInCanvas(opened)).toBe(pictures.length > 0)
})

it('opens any work that was laid out', () => {
  // The type `character` alone offers nothing to open, so it is the saved layout that decides.
  expect(canOpenInCanvas(work(canvas(), { adType: 'character' }))).toBe(true)
})
