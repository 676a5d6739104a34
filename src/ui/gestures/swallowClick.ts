/** The click that ends a drag chooses nothing. */
export function swallowClick(): void {
  const once = new AbortController()
  window.addEventListener('click', (event) => event.stopPropagation(), {
    capture: true,
    signal: once.signal,
  })
  setTimeout(() => once.abort())
}
