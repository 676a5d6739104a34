/** What a menu item or a question does when it is chosen. False or a text means that it failed; the text says why. */
export type Work = () => Outcome | Promise<Outcome>
type Outcome = void | boolean | string

/** Does it. Null when that went well, else why not: empty when there are no words for it. */
export async function failureOf(work: Work): Promise<string | null> {
  try {
    const outcome = await work()
    if (typeof outcome === 'string') return outcome
    return outcome === false ? '' : null
  } catch {
    return ''
  }
}
