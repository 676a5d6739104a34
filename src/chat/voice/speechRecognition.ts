import { isNativePlatform } from '@/core/platform/platform'

interface SpeechResult {
  isFinal: boolean
  0?: { transcript: string }
}

/** One run of the browser's own recognition, which the type library does not know yet. */
export interface SpeechRecognizer {
  lang: string
  continuous: boolean
  interimResults: boolean
  processLocally: boolean
  onresult: ((event: { results: ArrayLike<SpeechResult> }) => void) | null
  onerror: ((event: { error: string }) => void) | null
  onend: (() => void) | null
  start(): void
  stop(): void
  abort(): void
}

interface Recognition {
  new (): SpeechRecognizer
  available?: (wanted: { langs: string[]; processLocally: boolean }) => Promise<string>
}

type SpeechWindow = Window & { SpeechRecognition?: Recognition; webkitSpeechRecognition?: Recognition }

function recognition(): Recognition | undefined {
  const { SpeechRecognition, webkitSpeechRecognition } = window as SpeechWindow
  return window.isSecureContext ? (SpeechRecognition ?? webkitSpeechRecognition) : undefined
}

/** Whether this phone understands a language by itself: what is said in a shop goes to nobody else. */
export async function canRecognize(language: string): Promise<boolean> {
  const Recognizer = isNativePlatform() ? undefined : recognition()
  if (!Recognizer?.available) return false
  try {
    return (await Recognizer.available({ langs: [language], processLocally: true })) === 'available'
  } catch {
    return false
  }
}

/** For one utterance. */
export function createRecognizer(language: string): SpeechRecognizer | null {
  const Recognizer = recognition()
  if (!Recognizer) return null
  return Object.assign(new Recognizer(), {
    lang: language,
    continuous: false,
    interimResults: false,
    processLocally: true,
  })
}

/** What was understood for certain. */
export function finalText(results: ArrayLike<SpeechResult>): string {
  const texts = Array.from(results, (result) => (result.isFinal ? (result[0]?.transcript ?? '') : ''))
  return texts.filter(Boolean).join(' ').trim()
}
