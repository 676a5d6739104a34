import { onScopeDispose, ref } from 'vue'

/**
 * The wait before another code may be asked for, and the end of the one that was sent. Both are moments on the
 * clock, so that they hold while the merchant is away in the mail app and timers stand still.
 */
export function useCodeCountdown(onExpire: () => void) {
  const countdown = ref(0)
  let resendAt = 0
  let expiresAt = 0
  let ticker: ReturnType<typeof setInterval> | undefined

  function tick(): void {
    countdown.value = Math.max(0, Math.ceil((resendAt - Date.now()) / 1000))
    if (expiresAt && Date.now() >= expiresAt) {
      expiresAt = 0
      onExpire()
    }
    if (countdown.value === 0 && !expiresAt) dispose()
    else ticker ??= setInterval(tick, 1000)
  }

  function dispose(): void {
    clearInterval(ticker)
    ticker = undefined
  }

  const momentIn = (seconds: unknown) => (Number.isFinite(seconds) ? Date.now() + Number(seconds) * 1000 : 0)

  onScopeDispose(dispose, true)

  return {
    countdown,
    resendIn(seconds: unknown): void {
      resendAt = momentIn(seconds)
      tick()
    },
    expireIn(seconds: unknown): void {
      expiresAt = momentIn(seconds)
      tick()
    },
    stopExpiry(): void {
      expiresAt = 0
      tick()
    },
    dispose,
  }
}
