// The window that a test file has to itself behaves like a browser's here, too.

// It would run all timers without a delay in one go, before what each of them promised.
const { setTimeout: later } = window
window.setTimeout = ((task: TimerHandler, delay = 0, ...values: unknown[]) =>
  later(task, Math.max(delay, 1), ...values)) as typeof setTimeout

// An event has the time of the test's clock.
Object.defineProperty(Event.prototype, 'timeStamp', { configurable: true, get: () => performance.now() })

// Bytes that Node.js makes are the window's own.
window.Uint8Array = Object.getPrototypeOf(Buffer)
