const READY = 64
const MAX_OFFSET = 90
const DEAD_ZONE = 8
const SIDEWAYS = 12

/** How far the strip is open while a refresh runs and its result stands. */
export const OPEN_OFFSET = 44

export type PullState = 'idle' | 'pulling' | 'ready' | 'refreshing' | 'success' | 'error'

/** What a pull has come to, measured from where it began. */
export function pullProgress(
  dx: number,
  dy: number,
): 'dropped' | 'waiting' | { state: 'pulling' | 'ready'; offset: number } {
  if (dy < 0 || Math.abs(dx) > Math.max(SIDEWAYS, dy)) return 'dropped'
  if (dy < DEAD_ZONE) return 'waiting'
  const offset = Math.min(MAX_OFFSET, dy / 2)
  return { state: offset >= READY ? 'ready' : 'pulling', offset }
}

/** What a page may answer: a word of its own, or only whether it went well. Nothing means that it did. */
export type RefreshAnswer = boolean | { ok?: boolean; message?: string } | null | undefined | void

export function readRefresh(answer: RefreshAnswer): { ok: boolean; message: string } {
  if (typeof answer !== 'object' || answer === null) return { ok: answer !== false, message: '' }
  return { ok: answer.ok !== false, message: answer.message ?? '' }
}

const CONTROLS =
  'button, a, input, select, textarea, [role="button"], [contenteditable="true"], [data-pull-ignore]'

export function isPullable(target: EventTarget | null): boolean {
  return !(target instanceof Element && target.closest(CONTROLS))
}

/** Alt+R, by its place on the keyboard too: with Alt held, or in Arabic, the key gives another letter. */
export function isRefreshShortcut({ altKey, ctrlKey, metaKey, key, code }: KeyboardEvent): boolean {
  return altKey && !ctrlKey && !metaKey && (key.toLowerCase() === 'r' || code === 'KeyR')
}
