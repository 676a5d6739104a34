/*
 * Checks three steps of a template draft: laying a template over it, listing what blocks
 * generating, and building the request for copy. Drafts are built anew for each case, since
 * applying a template changes the draft it is given. The blocker cases compare whole lists, so a
 * blocker too many fails as surely as one too few.
 */
import { describe, expect, it } from 'vitest'
import { createCreationDraft, type CreationDraft } from '../engine/draft/creationDraft'
import { createCreationItem } from '../engine/draft/creationItem'
import type { AiTemplateItem, DraftTemplate } from '../engine/draft/draftTemplate'
import { applyTemplateToDraft } from './applyTemplate'
import { buildCopyAssistRequest } from './copy/copyAssistRequest'
import { templateProblems, type FormState } from './templateProblems'

/**
 * The store name is off by default, so that the brand rule stays out of the cases that are not
 * about it. The changes come last and can turn it on again.
 */
const draftWith = (changes: Partial<CreationDraft> = {}): CreationDraft => ({
  ...createCreationDraft(11),
  method: 'template',
  showStoreName: false,
  ...changes,
})
/**
 * The hidden price without amounts keeps price rules out of the blocker cases and leaves only the
 * name for the copy request.
 */
const item = (name: string) => ({
  ...createCreationItem(),
  name,
  price: { mode: 'hidden', amount: null, storeAmount: null } as const,
})

describe('a template laid over a draft', () => {
  const sides = { vertical: '', horizontal: '' }
  const entry = { key: 'x', name: 'X', description: '', covers: sides, ratios: ['9:16', '16:9'], scenes: [] }
  const menu: AiTemplateItem = { ...entry, kind: 'menu', media: 'image', styleKey: '' }
  const image: AiTemplateItem = { ...menu, kind: 'image' }
  // Only the horizontal side has a duration, which is why the film is applied in 16:9 below and 15
  // seconds are expected.
  const film: AiTemplateItem = {
    ...entry,
    kind: 'video',
    media: 'video',
    videoId: 1,
    videos: sides,
    durations: { horizontal: 15 },
  }

  // The same draft goes through both calls: holiday survives the image template, then the menu
  // template replaces it despite keepScene.
  it('keeps what the ad is for where the merchant has said so, unless it is a menu', () => {
    const draft = draftWith({ scene: 'holiday' })
    applyTemplateToDraft(draft, image, '9:16', { keepScene: true })
    expect(draft.scene).toBe('holiday')
    applyTemplateToDraft(draft, menu, '9:16', { keepScene: true })
    expect(draft.scene).toBe('menu')
  })

  it('tells what it changed', () => {
    const draft = draftWith()
    // The image template goes on first so that the second call has something to replace, and its
    // report can name image as the previous kind.
    applyTemplateToDraft(draft, image, '9:16')
    const report = applyTemplateToDraft(draft, film, '16:9')
    expect(draft).toMatchObject({ outputType: 'video', mode: 'video', ratio: '16:9', videoDuration: 15 })
    expect(report).toMatchObject({ mediaChanged: true, durationChanged: true, previous: { kind: 'image' } })
  })
})

describe('what is missing before generating', () => {
  // A form in which nothing blocks. Each case overrides just the fields it needs, so an expected
  // code comes from that case's own changes.
  const form: FormState = {
    templateReady: true,
    characterFailed: false,
    allowCharacters: true,
    mediaBusy: false,
    characterOn: false,
    storeIds: [11],
    backdropUnavailable: false,
  }
  const template = (kind: DraftTemplate['kind'], more: Partial<DraftTemplate> = {}): DraftTemplate => ({
    key: 'x',
    kind,
    name: 'X',
    style: 'auto',
    templateId: 0,
    count: 0,
    script: '',
    ...more,
  })
  const twoItems = { items: [item('Tea'), item('Cake')] }

  // Where two codes are expected, they stand in the order of the blockers table, not in the order
  // of the changes. The layout case has two items for three places and reports count 3, while the
  // empty menu reports the same code without a count. In the brand case store 12 is not among the
  // known stores, which are just 11.
  it.each<[string, Partial<CreationDraft>, Partial<FormState>, object[]]>([
    ['a complete draft', { template: template('image'), ...twoItems }, {}, []],
    ['no template', twoItems, {}, [{ code: 'templateUnavailable' }]],
    [
      'two products for three places',
      { template: template('layout', { count: 3 }), ...twoItems },
      {},
      [{ code: 'layoutProducts', count: 3 }],
    ],
    ['an empty menu', { template: template('menu') }, {}, [{ code: 'layoutProducts' }]],
    ['nothing to show', { template: template('image') }, {}, [{ code: 'source' }]],
    [
      'a brand that is gone, and a character still to choose',
      { template: template('image'), ...twoItems, showStoreName: true, brandStoreId: 12 },
      { characterOn: true },
      [{ code: 'brand' }, { code: 'character' }],
    ],
    [
      'a picture without a word about it',
      { template: template('image'), images: ['https://x.test/a.jpg'] },
      { mediaBusy: true },
      [{ code: 'imageNotes' }, { code: 'mediaBusy' }],
    ],
  ])('%s', (_, changes, more, wanted) => {
    expect(templateProblems(draftWith(changes), { ...form, ...more })).toEqual(wanted)
  })
})

describe('what the AI is to write about', () => {
  it('is nothing in a draft that says nothing', () => {
    expect(buildCopyAssistRequest(draftWith({ theme: ' ' }))).toBeNull()
  })

  it('is what the first twenty items and ten pictures say, and what to avoid', () => {
    // The blank name sits at index 3, inside the first twenty, so that cutting the list and
    // dropping blanks can be told apart.
    const items = Array.from({ length: 25 }, (_, n) => item(n === 3 ? ' ' : `Dish ${n}`))
    const images = Array.from({ length: 12 }, (_, n) => `https://x.test/${n}.jpg`)
    const imageNotes = { 'https://x.test/0.jpg': ' The shop ' }
    const draft = draftWith({ theme: ' Lunch ', market: 'hk', items, images, imageNotes })
    const request = buildCopyAssistRequest(draft, { headline: 'Old', sellingPoints: ' ' })
    expect(request).toMatchObject({
      language: 'zh-HK',
      market: 'hk',
      headline: 'Lunch',
      avoid: { headline: 'Old' },
    })
    // Items 0 to 19 are taken first and the blank one is dropped afterwards, which leaves 19.
    // Dropping it first would give 20.
    expect(request?.items).toHaveLength(19)
    expect(request?.items?.[0]).toEqual({ name: 'Dish 0' })
    expect(request?.images).toHaveLength(10)
    expect(request?.images?.[0]).toEqual({ url: 'https://x.test/0.jpg', note: 'The shop' })
  })
})
