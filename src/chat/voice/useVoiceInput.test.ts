import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SpeechRecognizer } from './speechRecognition'
import { useVoiceInput } from './useVoiceInput'

let runs: SpeechRecognizer[]
let availability: string
beforeEach(() => {
  runs = []
  availability = 'available'
  class Recognition {
    static available = async () => availability
    start = vi.fn()
    stop = vi.fn()
    abort = vi.fn()
    constructor() {
      runs.push(this as unknown as SpeechRecognizer)
    }
  }
  vi.stubGlobal('isSecureContext', true)
  vi.stubGlobal('SpeechRecognition', Recognition)
})
afterEach(() => vi.unstubAllGlobals())

async function open() {
  const language = ref('en-US')
  const heard: string[] = []
  const voice = effectScope().run(() =>
    useVoiceInput(
      () => language.value,
      (text) => heard.push(text),
    ),
  )
  if (!voice) throw new Error('No scope')
  await vi.waitFor(() => nextTick())
  return { voice, language, heard }
}
const said = (...texts: string[]) => ({
  results: texts.map((transcript) => ({ isFinal: true, 0: { transcript } })),
})

it.each([
  ['the browser has none', () => vi.stubGlobal('SpeechRecognition', undefined)],
  ['the page came over a plain connection', () => vi.stubGlobal('isSecureContext', false)],
  ['the phone would have to ask somebody else', () => (availability = 'downloadable')],
])('is not offered where %s', async (_, lacks) => {
  lacks()
  const { voice } = await open()
  voice.start()
  expect([voice.supported.value, voice.error.value]).toEqual([false, 'creator.voiceUnavailable'])
})

it('hands over what was said, and nothing for silence', async () => {
  const { voice, heard } = await open()
  voice.start()
  expect([runs[0]?.lang, voice.listening.value]).toEqual(['en-US', true])
  runs[0]?.onresult?.(said('two bowls', 'for one'))
  runs[0]?.onresult?.(said(' '))
  runs[0]?.onend?.()
  expect([heard, voice.listening.value]).toEqual([['two bowls for one'], false])
})

it('drops what was said in another language', async () => {
  const { voice, language, heard } = await open()
  voice.start()
  language.value = 'ar'
  await nextTick()
  runs[0]?.onresult?.(said('two bowls'))
  expect([heard, voice.listening.value]).toEqual([[], false])
  expect(runs[0]?.abort).toHaveBeenCalled()
})

it.each([
  ['not-allowed', 'creatorFlow.voiceDenied'],
  ['network', 'creatorFlow.voiceFailed'],
])('tells about "%s"', async (error, text) => {
  const { voice } = await open()
  voice.start()
  runs[0]?.onerror?.({ error })
  expect([voice.error.value, voice.listening.value]).toEqual([text, false])
})
