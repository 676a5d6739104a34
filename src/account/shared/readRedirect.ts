/** Where the merchant wanted to go: an address inside the app and behind its ways in, else nothing. */
export function readRedirect(query: unknown): string {
  return typeof query === 'string' && /^\/(?!\/|(login|welcome)([/?#]|$))/.test(query) ? query : ''
}
