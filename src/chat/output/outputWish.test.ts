import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { outputWish, takeOutput } from './outputWish'

function draftOf(said: readonly string[], fields: Partial<CreationDraft> = {}): CreationDraft {
  const messages = said.map((text) => ({ role: 'user' as const, text, at: '' }))
  return { ...createCreationDraft(), messages, ...fields }
}
const film = { outputType: 'video' } as const
const wholeFilm = { outputType: 'video', ratio: '16:9', videoDuration: 15, generateAudio: true }

it.each<[said: string[], fields: Partial<CreationDraft>, settings: object | undefined]>([
  [['A 15-second video about our beef noodles, landscape, with music'], {}, wholeFilm],
  [['想要一條十五秒嘅影片，橫向，配音樂'], {}, wholeFilm],
  [['فيديو مدته ١٥ ثانية، أفقي، مع موسيقى'], {}, wholeFilm],
  [['make it 10 seconds long'], film, { videoDuration: 10 }],
  [['A 15-second video', 'not a video, please'], {}, undefined],
  [['Noodles ready in 90 seconds'], film, undefined],
  [['A 20-second video'], film, {}],
])('finds in %o what the settings lack', (said, fields, settings) => {
  const draft = draftOf(said, fields)
  const wish = outputWish(draft, null, false)
  expect(wish?.settings).toEqual(settings)
  takeOutput(draft, wish?.settings ?? {}, null)
  expect(outputWish(draft, null, false)?.settings ?? {}).toEqual({})
})

it('offers no other medium for a saved version, and nothing that was chosen since', () => {
  const draft = draftOf(['A 15-second video'])
  expect(outputWish(draft, null, true)?.settings).toEqual({})
  const dialogue = { ...createDialogueState(draft), outputChosenAt: 1 }
  expect(outputWish({ ...draft, dialogue }, null, false)).toBeNull()
})
