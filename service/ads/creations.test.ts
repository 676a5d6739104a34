import { beforeEach, expect, it } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import type { CharacterLibrary } from '@/core/api/characters'
import type { Store } from '@/core/api/stores'
import type { PagedList } from '@/core/http/client'
import { stableStringify } from '@/core/stableStringify'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { backdropFromLibrary } from '@/creation/engine/draft/backdrop'
import { applyOutputDefaults } from '@/creation/engine/draft/brand'
import {
  createCreationDraft,
  parseCreationDraft,
  type CreationDraft,
} from '@/creation/engine/draft/creationDraft'
import { deriveDraft } from '@/creation/engine/draft/derivation'
import { toDraftTemplate } from '@/creation/engine/draft/draftTemplate'
import { expectedImageCount } from '@/creation/engine/draft/outputs'
import { mergePickedProducts } from '@/creation/engine/draft/pickedProducts'
import { buildAdPayload } from '@/creation/engine/request/adPayload'
import { buildGenerationRequest } from '@/creation/engine/request/generationRequest'
import { creationProblems } from '@/creation/engine/rules/creationRules'
import type { Product } from '@/products/productRecord'
import { layoutCatalogItems, styleCatalogItems, videoCatalogItems } from '@/templates/catalog/items'
import type { LayoutTemplate, VideoScriptTemplate } from '@/templates/catalog/rows'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
let store: Store
let products: Product[]
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
  ;[store] = (await call<PagedList<Store>>('GET /stores')).data.list as [Store]
  const listed = await call<PagedList<Product>>(`GET /stores/${store.id}/products?pageSize=100`)
  products = listed.data.list
})

const call = <T>(request: string, body?: object) => phone.call<T>(request, body, token)

/** What the merchant had made with the AI, from the first word to the finished ad. */
async function make(draft: CreationDraft) {
  expect(creationProblems(draft)).toEqual([])
  const saved = await call<Ad>('POST /ads', buildAdPayload(draft, store))
  expect(saved).toMatchObject({ code: 0 })
  const { id, adType } = saved.data
  const kept = parseCreationDraft((await call<Ad>(`GET /ads/${id}`)).data)
  expect(stableStringify(kept)).toBe(stableStringify(draft))

  const request = { ...buildGenerationRequest(draft, store), requestId: 'r1' }
  const begun = await (adType === 'template_image'
    ? call(`POST /ads/${id}/template-generate?aiConsent=1`, { overridePrompt: '', requestId: 'r1' })
    : call(`POST /ads/${id}/generate?aiConsent=1`, request))
  expect(begun).toMatchObject({ code: 0 })
  await phone.call('POST /service/clock', { forward: 60 })
  const { data } = await call<Ad>(`GET /ads/${id}`)
  return { id, generated: (data.contentData as { generated?: { imageUrls: []; videoUrls: [] } }).generated }
}

const draftOf = (fields: Partial<CreationDraft>): CreationDraft => {
  const draft = { ...createCreationDraft(store.id), name: 'Lunch', theme: 'Lunch', ...fields }
  applyOutputDefaults(draft)
  return draft
}
const picked = (count: number) => mergePickedProducts([], products.slice(0, count), { withPrice: true })

it('makes a picture for each page of what the merchant told in the chat', async () => {
  const library = (await call<CharacterLibrary>('GET /characters')).data
  const draft = draftOf({
    facts: 'Fresh every day',
    timing: 'Until Sunday',
    language: 'ar',
    items: picked(7),
    characters: library.official.slice(0, 1),
    requirements: 'Warm light. '.repeat(500),
    logo: store.logoUrl,
  })
  draft.dialogue = { ...createDialogueState(draft), priceDecision: 'custom', priceText: 'Half price' }
  draft.messages = [{ role: 'user', text: 'Lunch', at: new Date().toISOString() }]
  const { generated } = await make(draft)
  expect(generated?.imageUrls).toHaveLength(expectedImageCount(draft))
})

it('makes a film after a template, and the same in another shape', async () => {
  const { data: scripts } = await call<VideoScriptTemplate[]>('GET /video-script-templates?region=hk')
  const [item] = videoCatalogItems(scripts)
  if (!item) throw new Error('no video template')
  const draft = draftOf({
    method: 'template',
    outputType: 'video',
    mode: 'video',
    videoDuration: 10,
    items: picked(2),
    template: toDraftTemplate(item),
  })
  const film = await make(draft)
  expect(film.generated?.videoUrls).toHaveLength(1)
  const derived = deriveDraft(draft, { id: film.id, name: draft.name }, '16:9', 15)
  expect((await make(derived)).generated?.videoUrls).toHaveLength(1)
})

it('draws a menu in front of a scene of the library', async () => {
  const scene = { id: 4, code: 'sea', imageUrl: 'https://media.test/sea.png', nameEnUS: 'By the sea' }
  const demos = { vertical: 'https://media.test/menu.png', horizontal: '' }
  const [item] = styleCatalogItems('menu', [{ id: 'classic', demos }], String)
  const draft = draftOf({
    method: 'template',
    items: picked(3),
    backdrop: backdropFromLibrary(scene),
    template: item ? toDraftTemplate(item) : null,
  })
  expect((await make(draft)).generated?.imageUrls).toHaveLength(1)
})

it('fills a layout', async () => {
  const { data: layouts } = await call<LayoutTemplate[]>('GET /ad-templates?type=image&region=hk')
  const item = layoutCatalogItems(layouts, String).find(({ layout }) => layout.productCount === 2)
  if (!item) throw new Error('no layout')
  const { id } = await make(
    draftOf({ method: 'template', theme: '', items: picked(2), template: toDraftTemplate(item) }),
  )
  expect((await call<Ad>(`GET /ads/${id}`)).data.assets).toHaveLength(1)
})
