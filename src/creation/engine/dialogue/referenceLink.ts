/** An address of the web that carries no login with it. */
export function isValidReferenceLink(text: string): boolean {
  try {
    const { protocol, hostname, username, password } = new URL(text)
    return /^https?:$/.test(protocol) && hostname !== '' && username === '' && password === ''
  } catch {
    return false
  }
}
