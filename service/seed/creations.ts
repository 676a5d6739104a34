import type { Ad } from '../ads/records'
import { layouts } from '../templates/layouts'
import { talkOf } from './talks'
import type { Work } from './work'

/** A creation on which nobody has worked yet. */
export const emptyDraft = {
  ...{ schemaVersion: 2, method: 'ai', mode: 'image', outputType: 'image', name: '', storeId: 0 },
  ...{ scene: 'custom', theme: '', facts: '', timing: '', style: '', requirements: '', sellingPoints: '' },
  ...{ products: [], items: [], itemsPerPage: 6, images: [], imageRoles: {}, reference: '', characters: [] },
  ...{ logo: '', showStoreName: true, imageFit: 'contain', renderMode: 'ai_compose' },
  ...{ currency: 'HKD', language: 'zh-HK', ratio: '9:16', videoDuration: 5, generateAudio: false },
  ...{ videoResolution: '720p', refVideos: [], refAudios: [], template: null, messages: [] },
  ...{ templateCharacterSelection: { templateKey: '', automaticKey: null } },
  ...{ parentAdId: 0, revision: 1, ancestors: [] },
}

const isWide = ({ poster }: Work) => poster.width > poster.height
export const ratioOf = (work: Work) => (isWide(work) ? '16:9' : '9:16')

const amountOf = (price: string) => Number(price.replace('HK$', ''))

const itemsOf = ({ poster, productIds = [] }: Work) =>
  poster.items.map(({ name, price }, index) => ({
    ...{ key: `item-${index + 1}`, productId: productIds[index], name, specification: '', category: '' },
    ...{ image: '', description: '', showDescription: false },
    price: productIds[index]
      ? { mode: 'store', amount: null, storeAmount: amountOf(price) }
      : { mode: 'custom', amount: amountOf(price), storeAmount: null },
  }))

function templateDataOf({ poster, productIds = [], storeId }: Work) {
  const slots = poster.items.map(({ name, price }, index) => ({
    ...{ productId: productIds[index] ?? 0, imageIndex: 0, showFields: ['name', 'price'] },
    snapshot: {
      name,
      imageUrl: '',
      displayLines: [name, price],
      priceMode: 'custom',
      priceAmount: amountOf(price),
    },
  }))
  return {
    ...{ version: 2, slots, style: 'auto', topLabel: poster.headline, bottomText: poster.line, storeId },
    ...{ showLogo: true, logoUrl: '', language: 'zh-HK', currency: 'HKD', imageFit: 'contain' },
    ...{ genMode: 'ai_compose', imageModel: '', imageResolution: '2k', characterRefs: [] },
  }
}

function lineageOf(work: Work, outputType: string) {
  const { earlierIds = [] } = work
  const ancestors = earlierIds.map((id, index) => ({
    id,
    revision: index + 1,
    ratio: ratioOf(work),
    outputType,
  }))
  return { parentAdId: earlierIds.at(-1) ?? 0, revision: earlierIds.length + 1, ancestors }
}

/** What the chat saved of a work. */
export function creationOf(work: Work, madeAt: number, isFilm = false): Partial<Ad> {
  return savedAs(work, isFilm, talkOf(work, isFilm, madeAt))
}

function savedAs(work: Work, isFilm: boolean, more: object): Partial<Ad> {
  const { name, storeId, poster } = work
  const outputType = isFilm ? 'video' : 'image'
  const creation = {
    ...{ ...emptyDraft, ...lineageOf(work, outputType), name, storeId, ratio: ratioOf(work) },
    ...{ theme: poster.headline, facts: poster.line, items: itemsOf(work), mode: outputType, outputType },
    ...more,
  }
  return { contentData: { storeId, outputType, creation } }
}

/** What was saved of a work that fills a layout with as many places as there are things on the poster. */
export function filledLayoutOf(work: Work): Partial<Ad> {
  const shape = isWide(work) ? 'horizontal' : 'vertical'
  const count = work.poster.items.length
  const templateId = layouts.find((one) => one.shape === shape && one.productCount === count)?.number ?? 0
  const templateKey = `layout--${templateId}`
  const template = {
    key: templateKey,
    kind: 'layout',
    name: '',
    style: 'auto',
    templateId,
    count,
    script: '',
  }
  const filled = savedAs(work, false, { method: 'template', template })
  return { ...filled, templateId, templateKey, templateData: templateDataOf(work) }
}
