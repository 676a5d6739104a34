/**
 * Repeats every toast in a live region, and lifts it above the page's buttons. The widget kit puts its toasts straight
 * into the body and reuses them, so their appearance is read from the document.
 */
export function installToastAnnouncer(): void {
  const region = document.createElement('div')
  region.className = 'sr-only'
  region.role = 'status'
  region.ariaLive = 'polite'
  region.ariaAtomic = 'true'
  document.body.append(region)

  let announced = ''
  function update(): void {
    const shown = toasts().find((toast) => toast.style.display !== 'none')
    if (shown) liftAboveFooter(shown)
    const text = shown?.querySelector('.van-toast__text')?.textContent.trim() ?? ''
    if (text === announced) return
    announced = text
    region.textContent = text
  }

  const watched = new WeakSet<Element>()
  const toastObserver = new MutationObserver(update)
  new MutationObserver(() => {
    for (const toast of toasts()) {
      if (watched.has(toast)) continue
      watched.add(toast)
      // The kit calls it a dialog, and lets the keyboard stop at it.
      for (const name of ['role', 'tabindex']) toast.removeAttribute(name)
      toastObserver.observe(toast, {
        attributes: true,
        attributeFilter: ['style', 'class'],
        childList: true,
        characterData: true,
        subtree: true,
      })
    }
    update()
  }).observe(document.body, { childList: true })
}

function toasts(): HTMLElement[] {
  return Array.from(document.body.children).filter(
    (child): child is HTMLElement => child instanceof HTMLElement && child.classList.contains('van-toast'),
  )
}

/** Asked with every change of a toast: while it comes, the page below may still give way to the next. */
function liftAboveFooter(toast: HTMLElement): void {
  const footer = document.querySelector('.ui-footer')?.getBoundingClientRect()
  const taken = footer ? Math.min(window.innerHeight - footer.top, window.innerHeight / 2) : 0
  const distance = `max(var(--toast-distance), ${Math.round(taken)}px)`
  const property = '--van-toast-position-bottom-distance'
  if (toast.style.getPropertyValue(property) !== distance) toast.style.setProperty(property, distance)
}
