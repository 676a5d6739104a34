/** Whether a page may go back to this path: inside the app, and neither a creation page nor sign-in. */
export function isSafeRedirect(path: unknown): path is string {
  if (typeof path !== 'string' || !/^\/(?!\/)/.test(path)) return false
  const address = path.split(/[?#]/, 1)[0] ?? ''
  return !address.startsWith('/create/') && address !== '/login' && !address.startsWith('/login/')
}

/** Whether a creation page may step back to this path. The canvas sends a work on to be generated anew, and waits. */
export function isCreationSource(previous: string | null): boolean {
  return previous?.split(/[?#]/, 1)[0] === '/create/canvas' || isSafeRedirect(previous)
}
