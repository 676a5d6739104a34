/*
 * Lets a pull at the top of a scrolling element, or a key press inside it, run the caller's
 * refresh, and gives its progress as reactive state that an indicator can draw. A press or a touch
 * opens a gesture whose abort controller holds the listeners for movement and release; movement
 * sets state and offset, and release either goes back to idle or starts the refresh. The outcome
 * of a refresh stays readable for a while before a timer closes it. The variant for pages reuses
 * all of this and only narrows when a start is allowed. Both tie their cleaning up to the scope
 * they are called in, so they belong in a component's setup.
 */
import { computed, onScopeDispose, ref, watch, watchEffect, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import {
  isPullable,
  isRefreshShortcut,
  OPEN_OFFSET,
  pullProgress,
  readRefresh,
  type PullState,
  type RefreshAnswer,
} from './pull'
import './pullRegion.css'

export interface PullRefreshOptions {
  /**
   * A rejection counts as a failure, just as the answer `false` does, so the caller need not catch
   * its own errors.
   */
  refresh: () => Promise<RefreshAnswer>
  /** False blocks pulls and refreshes. */
  canStart?: () => boolean
  /**
   * Used when the answer brings no words of its own; without either, the translated text stands
   * in.
   */
  successText?: string
  failureText?: string
}

type Target = Readonly<Ref<HTMLElement | null | undefined>>

/** Refreshes when a scrolling element is pulled down at its top, by finger or mouse, and on Alt+R in it. */
export function usePullRefresh(target: Target, options: PullRefreshOptions) {
  const { t } = useI18n()
  const state = ref<PullState>('idle')
  const offset = ref(0)
  // The words of the last answer. They are not emptied on closing: `message` reads them only in
  // the two outcome states, and each refresh writes them anew before it enters one.
  const ownWords = ref('')
  const refreshing = computed(() => state.value === 'refreshing')
  // Set only while a pull is being followed. Aborting it takes away the listeners of that pull in
  // one go.
  let gesture: AbortController | undefined
  let closing: ReturnType<typeof setTimeout> | undefined

  // The default branch builds its translation key from the state's name, so a new pull state also
  // needs a text under `ui.refresh`.
  const message = computed(() => {
    switch (state.value) {
      case 'idle':
        return ''
      case 'success':
        return ownWords.value || options.successText || t('ui.refresh.done')
      case 'error':
        return ownWords.value || options.failureText || t('ui.refresh.failed')
      default:
        return t(`ui.refresh.${state.value}`)
    }
  })
  const indicator = computed(() => ({ state: state.value, offset: offset.value, message: message.value }))

  // An inert element, or one inside an inert part, counts as out of reach, and a running refresh
  // blocks a second one. The caller's own condition is asked last and counts as yes when absent.
  function mayStart(): boolean {
    const isReachable = target.value && !target.value.closest('[inert]')
    return !!isReachable && !refreshing.value && (options.canStart?.() ?? true)
  }

  // Stopping the timer matters when a new pull begins while an outcome is still shown: the old
  // timer would otherwise set that pull back to idle halfway.
  function close(): void {
    clearTimeout(closing)
    state.value = 'idle'
    offset.value = 0
  }

  function endGesture(): void {
    gesture?.abort()
    gesture = undefined
  }

  // Does nothing without a gesture, because state and offset may then belong to a running refresh
  // or a shown outcome, which Escape or a stray touch must not wipe out.
  function drop(): void {
    if (!gesture) return
    endGesture()
    close()
  }

  // The movement is kept from the browser before the waiting check, so even a first step too short
  // to count is held. With dx 3 and dy 5 it is kept; with dx 6 and dy 5 it is left to the browser.
  // While waiting, state and offset stay as they were.
  function follow(event: Event, dx: number, dy: number): void {
    const progress = pullProgress(dx, dy)
    if (progress === 'dropped') return drop()
    // An iPhone lets a touch be kept at its first movement only, and that is shorter than any pull.
    if (event.cancelable && dy > Math.abs(dx)) event.preventDefault()
    if (progress === 'waiting') return
    state.value = progress.state
    offset.value = progress.offset
  }

  // The state is read first because `drop` sets it back to idle. `refresh` then asks `mayStart`
  // once more, as the condition may have changed during the pull.
  function release(): void {
    const isFarEnough = state.value === 'ready'
    drop()
    if (isFarEnough) void refresh()
  }

  /** The signal ends with the gesture; null when none may begin here. */
  function begin(element: HTMLElement, event: Event): AbortSignal | null {
    drop()
    if (!mayStart() || element.scrollTop > 0 || !isPullable(event.target)) return null
    // Only an accepted pull clears the outcome of the last refresh; a refused one has returned
    // above and leaves it on show.
    close()
    gesture = new AbortController()
    return gesture.signal
  }

  function onTouchStart(this: HTMLElement, event: TouchEvent): void {
    const [start, second] = event.touches
    // A second finger means zooming or something else, so it also ends a pull that the first
    // finger had begun.
    if (!start || second) return drop()
    const signal = begin(this, event)
    if (!signal) return
    const onMove = (move: TouchEvent) => {
      const [finger, another] = move.touches
      if (!finger || another) drop()
      else follow(move, finger.clientX - start.clientX, finger.clientY - start.clientY)
    }
    // Only while a pull is possible: a listener that may stop scrolling makes all scrolling wait for it.
    this.addEventListener('touchmove', onMove, { passive: false, signal })
    this.addEventListener('touchend', release, { signal })
    this.addEventListener('touchcancel', drop, { signal })
    // Browsers send this when they take the pointer over for scrolling or a gesture of their own;
    // no release will follow that should count.
    window.addEventListener('pointercancel', drop, { signal })
  }

  function onMouseDown(this: HTMLElement, start: MouseEvent): void {
    const signal = start.button === 0 ? begin(this, start) : null
    if (!signal) return
    const onMove = (move: MouseEvent) => {
      // `buttons` is 1 while the main button alone is held. If it was let go outside the window no
      // mouseup may have come, and the next movement, with 0, ends the pull here.
      if (move.buttons !== 1) return drop()
      follow(move, move.clientX - start.clientX, move.clientY - start.clientY)
      // The browser takes the same movement for a selection of text.
      if (offset.value > 0) getSelection()?.removeAllRanges()
    }
    // On the window, since the mouse may leave the element during a pull and its release must
    // still be heard.
    window.addEventListener('mousemove', onMove, { signal })
    window.addEventListener('mouseup', release, { signal })
    window.addEventListener('pointercancel', drop, { signal })
  }

  // Escape gives up a pull but not a refresh under way. The shortcut is kept from the browser even
  // when `refresh` then declines to start.
  function onKeydown(event: KeyboardEvent): void {
    if (event.key === 'Escape') drop()
    if (!isRefreshShortcut(event)) return
    event.preventDefault()
    void refresh()
  }

  // Also handed to the caller, and returns quietly when no start is allowed. The state turns to
  // refreshing before the first await, so a second call in the meantime is refused. The element is
  // held in a constant because the target may change while the answer is awaited, and the busy
  // mark must come off the one that got it.
  async function refresh(): Promise<void> {
    const element = target.value
    if (!element || !mayStart()) return
    endGesture()
    clearTimeout(closing)
    element.setAttribute('aria-busy', 'true')
    state.value = 'refreshing'
    offset.value = OPEN_OFFSET
    const { ok, message: words } = readRefresh(await attempt())
    element.removeAttribute('aria-busy')
    ownWords.value = words
    state.value = ok ? 'success' : 'error'
    // A failure stays for 5 seconds and a success for 1.6, unless a new pull or refresh comes
    // first.
    closing = setTimeout(close, ok ? 1600 : 5000)
  }

  async function attempt(): Promise<RefreshAnswer> {
    try {
      // The await has to stand inside the try: a promise returned as it is would carry its
      // rejection past the catch, and the element would stay marked as busy.
      return await options.refresh()
    } catch {
      return false
    }
  }

  watch(
    target,
    (element, _, onCleanup) => {
      if (!element) return
      const listeners = new AbortController()
      const { signal } = listeners
      // Remembered so that the cleanup takes away only a tabindex that was added here. Without
      // one, a plain scrolling element could not take the focus, and its keydown listener would
      // hear only keys pressed in focusable children.
      const wasFocusable = element.hasAttribute('tabindex')
      element.classList.add('ui-pull-region')
      if (!wasFocusable) element.tabIndex = 0
      element.setAttribute('aria-keyshortcuts', 'Alt+R')
      element.addEventListener('touchstart', onTouchStart, { passive: true, signal })
      element.addEventListener('mousedown', onMouseDown, { signal })
      element.addEventListener('keydown', onKeydown, { signal })

      onCleanup(() => {
        drop()
        listeners.abort()
        element.classList.remove('ui-pull-region')
        if (!wasFocusable) element.removeAttribute('tabindex')
        for (const name of ['aria-keyshortcuts', 'aria-description', 'aria-busy'])
          element.removeAttribute(name)
      })
    },
    { immediate: true, flush: 'post' },
  )
  // Apart from the watcher above so that a change of language rewrites the hint without setting up
  // the listeners again.
  watchEffect(() => target.value?.setAttribute('aria-description', t('ui.refresh.hint')), { flush: 'post' })
  onScopeDispose(() => clearTimeout(closing))

  return { state, offset, message, indicator, refreshing, refresh }
}

/** The same for a page that scrolls with the window. */
export function usePagePullRefresh(target: Target, options: PullRefreshOptions) {
  // The keys work wherever the page is scrolled to; a pull needs its top.
  let isShortcut = false
  // Listens in the capture phase on the window, so the flag is up before the element's own keydown
  // handler asks `canStart`. The timeout lowers it once that key press has been dealt with.
  function onKeydown(event: KeyboardEvent): void {
    if (!isRefreshShortcut(event)) return
    isShortcut = true
    setTimeout(() => (isShortcut = false))
  }
  window.addEventListener('keydown', onKeydown, true)
  onScopeDispose(() => window.removeEventListener('keydown', onKeydown, true))

  // With the page scrolled to 400, a pull is refused and Alt+R is accepted. A refresh called from
  // code has no key press behind it, so it needs the top of the page as a pull does.
  const canStart = () => (isShortcut || window.scrollY <= 0) && (options.canStart?.() ?? true)
  // `canStart` comes after the spread to replace the caller's, which it already includes.
  return usePullRefresh(target, { ...options, canStart })
}
