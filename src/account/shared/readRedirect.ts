/** Where the merchant wanted to go: an address inside the app, else nothing. */
export function readRedirect(query: unknown): string {
  return typeof query === 'string' && /^\/(?!\/)/.test(query) ? query : ''
}
