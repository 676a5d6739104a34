import { definePlugin } from './bridge'

const MB = 1024 ** 2

type Item = 'webCache' | 'tempFiles'

/** What the app takes on the phone: `phone.appStorage.stuck = ['tempFiles']`. */
export const appStorage = {
  sizes: { webCache: 84.2 * MB, tempFiles: 12.6 * MB, appData: 38.5 * MB, free: 23_400 * MB },
  /** Cannot be cleared to the end. */
  stuck: [] as Item[],
  /** Whether the plugin answers at all. */
  broken: false,
  /** How long clearing takes, in milliseconds. */
  delay: 900,
}

function answering(): typeof appStorage.sizes {
  if (appStorage.broken) throw new Error('The storage cannot be read.')
  return appStorage.sizes
}

definePlugin('TarvoStorage', {
  getCacheInfo: () => ({ ...answering() }),
  clearCache: async ({ items }: { items: Item[] }) => {
    await new Promise((done) => setTimeout(done, appStorage.delay))
    const sizes = answering()
    const results = items.map((key) => {
      const before = sizes[key]
      const ok = !appStorage.stuck.includes(key)
      sizes[key] = ok ? 0 : before / 2
      return { key, ok, freedBytes: before - sizes[key], remainingBytes: sizes[key] }
    })
    return { results }
  },
})
