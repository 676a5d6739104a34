/** The system's share sheet on iOS, which browsers for tests lack: `phone.shareSheet.next = 'closed'`. */
export const shareSheet = {
  next: 'shared' as 'shared' | 'closed' | 'broken',
  /** The kinds of files that it takes. */
  takes: ['image', 'video'],
  /** How long the merchant looks at it, in milliseconds. */
  duration: 800,
  /** The names of the files that it got. */
  handed: [] as string[],
}

const ERRORS = { closed: 'AbortError', broken: 'DataError' } as const

export function installShareSheet(): void {
  const canShare = ({ files = [] }: ShareData = {}) =>
    files.length > 0 && files.every(({ type }) => shareSheet.takes.includes(type.split('/')[0] ?? ''))

  async function share(data: ShareData): Promise<void> {
    // A phone opens it for a press only, and not a while later.
    if (!navigator.userActivation.isActive) throw new DOMException('No press.', 'NotAllowedError')
    if (!canShare(data)) throw new TypeError('It does not take these files.')
    await new Promise((done) => setTimeout(done, shareSheet.duration))
    const { next } = shareSheet
    if (next !== 'shared') throw new DOMException('Not shared.', ERRORS[next])
    shareSheet.handed.push(...(data.files ?? []).map(({ name }) => name))
  }

  Object.defineProperties(navigator, { share: { value: share }, canShare: { value: canShare } })
}
