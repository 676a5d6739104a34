import { beforeEach, expect, it, vi } from 'vitest'
import type { Character } from '@/core/api/characters'
import * as upload from '@/core/api/upload'
import { signInAs } from '@/core/stores/signInAs'
import { emptyDraft, isPromptFine, referencesOf, removeReference } from './characterDraft'
import { characterRequest } from './characterRequest'
import { generatedName, suggestedPrompt } from './characterTexts'
import { readStoredDraft } from './storedDraft'
import { useCharacterDraft } from './useCharacterDraft'
import { useReferencePhotos } from './useReferencePhotos'

const KEY = 'tarvo-character-creator-v1:5'
const chef: Character = {
  source: 'official',
  id: 7,
  name: 'Chef',
  url: 'chef',
  referenceUrl: 'chef-sheet',
  available: true,
  isDefault: false,
}

beforeEach(() => signInAs(5))

it('reads what it can of a stored draft', () => {
  const photos = Array.from({ length: 9 }, (_, index) => `${index}`)
  const stored = { step: 2, photos, official: { id: 'seven' }, style: 'baroque', prompt: 'a'.repeat(600) }
  sessionStorage.setItem(KEY, JSON.stringify(stored))
  const kept = { step: 2, photos: photos.slice(0, 6), official: null, style: '', prompt: 'a'.repeat(500) }
  expect(readStoredDraft(5)).toEqual(kept)
})

it.each(['{', '"text"'])(
  'keeps a stored draft that reads as none, until it is given up: %s',
  async (text) => {
    sessionStorage.setItem(KEY, text)
    const { draft, status, saveInItsPlace } = useCharacterDraft()
    draft.prompt = 'A cook'
    await Promise.resolve()
    expect([sessionStorage.getItem(KEY), status.value]).toEqual([text, 'charCreate.draftCorrupt'])
    saveInItsPlace()
    expect([readStoredDraft(5), status.value]).toEqual([draft, ''])
  },
)

it('removes the reference that was pointed at, and goes back to the first step without any', () => {
  const draft = { ...emptyDraft(), step: 2 as const, official: chef, photos: ['a', 'b'] }
  removeReference(draft, 2)
  removeReference(draft, 0)
  expect([referencesOf(draft), draft.step]).toEqual([['a'], 2])
  removeReference(draft, 0)
  expect([referencesOf(draft), draft.step]).toEqual([[], 1])
})

it('names each picture to the AI, the official character by the drawing that is made for it', () => {
  const brief = { ...emptyDraft(), official: chef, photos: ['a', 'b'], prompt: ' A cook ' }
  expect(characterRequest(brief, 'r1')).toMatchObject({
    customText: 'A cook',
    imageUrls: ['a', 'b', 'chef-sheet'],
    imageRoles: ['用户参考图 1', '用户参考图 2', 'Character reference: Chef'],
    characterRefs: [{ source: 'official', id: 7 }],
  })
})

it.each([
  ['👩‍🍳', true],
  ['😀'.repeat(500), true],
  ['😀'.repeat(501), false],
  [' \n', false],
])('%s is a description: %s', (prompt, isFine) => {
  expect(isPromptFine(prompt)).toBe(isFine)
})

it('suggests words for what there is', () => {
  const draft = emptyDraft()
  expect(suggestedPrompt(draft)).toMatch(/^A friendly dessert shop owner/)
  expect(suggestedPrompt({ ...draft, photos: ['a'] })).toMatch(/^Keep the subject's look/)
  const begun = { ...draft, prompt: ' Hi ', style: 'anime' as const }
  expect(suggestedPrompt(begun)).toMatch(/^Hi\nAnime style, Clean outline/)
})

it.each([
  ['', 'My character'],
  ['anime', 'Anime character'],
  ['guochao', 'Chinese-inspired'],
])('calls a character in the style "%s" %s', (style, name) => {
  expect(generatedName(style)).toBe(name)
})

it('adds the photos that fit, each once, and says what became of the others', async () => {
  const draft = { ...emptyDraft(), official: chef }
  const file = (name: string, type = 'image/png') => new File(['photo'], name, { type })
  vi.spyOn(upload, 'uploadImage').mockImplementation(async (photo) => {
    if ((photo as File).name === 'lost.png') throw new Error('no signal')
    return { code: 0, message: '', data: { url: (photo as File).name } }
  })
  const { add } = useReferencePhotos(draft)
  const films = [file('1.mp4', 'video/mp4'), file('2.mp4', 'video/mp4')]
  expect(await add([file('a.png'), ...films, file('a.png')])).toBe(
    'Only JPG, PNG or WebP images are supported',
  )
  expect(await add(['b', 'c', 'd', 'e', 'f', 'g'].map((name) => file(`${name}.png`)))).toMatch(/^Up to 6/)
  expect(draft.photos).toEqual(['a.png', 'b.png', 'c.png', 'd.png', 'e.png'])
  draft.photos = []
  expect(await add([file('a.png'), file('lost.png'), file('b.png')])).toMatch(/^Photo upload failed/)
  expect(draft.photos).toEqual(['a.png'])
})
