import { onScopeDispose, ref, watch } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { canRecognize, createRecognizer, finalText, type SpeechRecognizer } from './speechRecognition'

type VoiceProblem = 'creator.voiceUnavailable' | 'creatorFlow.voiceDenied' | 'creatorFlow.voiceFailed'

const isDenied = (error: string) => error === 'not-allowed' || error === 'service-not-allowed'

/** Turns speech into text on the phone itself, where the phone can. */
export function useVoiceInput(language: () => string, receive: (text: string) => void) {
  const beginProbe = latestWins()
  const supported = ref(false)
  const listening = ref(false)
  /** The key of its text. */
  const error = ref<VoiceProblem | ''>('')
  let current: SpeechRecognizer | null = null

  function fail(problem: VoiceProblem): void {
    error.value = problem
    listening.value = false
  }

  /** Asks for what was said so far; with "abort" it is dropped. */
  function stop({ abort = false } = {}): void {
    const recognizer = current
    if (!abort) return recognizer?.stop()
    // What it still reports is nobody's any more.
    current = null
    listening.value = false
    recognizer?.abort()
  }

  function start(): void {
    if (listening.value) return stop()
    const recognizer = supported.value ? createRecognizer(language()) : null
    if (!recognizer) return fail('creator.voiceUnavailable')
    current = recognizer
    const isCurrent = () => current === recognizer
    recognizer.onresult = ({ results }) => {
      const text = finalText(results)
      if (isCurrent() && text) receive(text)
    }
    recognizer.onerror = (event) => {
      if (isCurrent()) fail(isDenied(event.error) ? 'creatorFlow.voiceDenied' : 'creatorFlow.voiceFailed')
    }
    recognizer.onend = () => {
      if (isCurrent()) listening.value = false
    }
    error.value = ''
    listening.value = true
    try {
      recognizer.start()
    } catch {
      fail('creatorFlow.voiceFailed')
    }
  }

  async function probe(): Promise<void> {
    const isCurrent = beginProbe()
    stop({ abort: true })
    supported.value = false
    const isSupported = await canRecognize(language())
    if (isCurrent()) supported.value = isSupported
  }
  watch(language, probe, { immediate: true })
  onScopeDispose(() => stop({ abort: true }))

  return { supported, listening, error, start, stop }
}

export type VoiceInput = ReturnType<typeof useVoiceInput>
