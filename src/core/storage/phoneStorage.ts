/** The browser's storage may be full, blocked or absent. What it refuses is remembered for this visit. */
function safeStorage(open: () => Storage) {
  const refused = new Map<string, string>()
  return {
    /** `ifBlocked` is the answer where the app may not look at all. */
    read(key: string, ifBlocked: string | null = null): string | null {
      const remembered = refused.get(key)
      if (remembered !== undefined) return remembered
      try {
        return open().getItem(key)
      } catch {
        return ifBlocked
      }
    },
    /** False when the value will be gone after this visit. */
    write(key: string, value: string): boolean {
      refused.delete(key)
      try {
        open().setItem(key, value)
        return true
      } catch {
        refused.set(key, value)
        return false
      }
    },
    /** All keys that begin so. */
    keys(start: string): string[] {
      try {
        return Object.keys(open()).filter((key) => key.startsWith(start))
      } catch {
        return []
      }
    },
    /** False when the value may still be there. */
    remove(key: string): boolean {
      refused.delete(key)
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
