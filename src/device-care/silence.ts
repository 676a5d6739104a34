/** Two requests that the phone gave up; one display alone may keep the service from answering. */
const LONGEST_SILENCE = 45_000

/**
 * For a run over many displays, one after another, which nobody can leave. Asked after each, it tells when the service
 * has been silent for so long that the rest has to wait for another try.
 */
export function noteSilence(): (isAnswered: boolean) => boolean {
  let heardAt = Date.now()
  return (isAnswered) => {
    if (isAnswered) heardAt = Date.now()
    return Date.now() - heardAt >= LONGEST_SILENCE
  }
}
