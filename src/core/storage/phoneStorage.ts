/** The browser's storage may be full, blocked or absent. The app then works for this visit and remembers less. */
function safeStorage(open: () => Storage) {
  return {
    /** `ifBlocked` is the answer where the app may not look at all. */
    read(key: string, ifBlocked: string | null = null): string | null {
      try {
        return open().getItem(key)
      } catch {
        return ifBlocked
      }
    },
    /** False when the value was not kept. */
    write(key: string, value: string): boolean {
      try {
        open().setItem(key, value)
        return true
      } catch {
        return false
      }
    },
    /** False when the value may still be there. */
    remove(key: string): boolean {
      try {
        open().removeItem(key)
        return true
      } catch {
        return false
      }
    },
  }
}

/** Stays when the app is closed. */
export const phoneStorage = safeStorage(() => localStorage)
/** Ends with the window, and survives a reload. */
export const visitStorage = safeStorage(() => sessionStorage)
