/** The native side as Capacitor finds it on the window: a list of plugins and two ways to call them. */

type Callback = (data: unknown) => void
export type PhonePlugin = Record<string, (options: never) => unknown>

const plugins: Record<string, PhonePlugin> = {}
const listeners = new Map<string, { event: string; callback: Callback }>()
let nextListener = 1

export function definePlugin(name: string, methods: PhonePlugin): void {
  plugins[name] = { ...plugins[name], ...methods }
}

/** Tells the app about something that happened on the phone. */
export function emit(plugin: string, event: string, data: unknown = {}): void {
  for (const listener of listeners.values()) {
    if (listener.event === `${plugin}.${event}`) listener.callback(data)
  }
}

export function installBridge(platform: 'android' | 'ios'): void {
  const method = (name: string, rtype: 'promise' | 'callback') => ({ name, rtype })
  Object.assign(window, {
    CapacitorCustomPlatform: { name: platform },
    Capacitor: {
      PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
        name,
        methods: [
          method('addListener', 'callback'),
          method('removeListener', 'promise'),
          method('removeAllListeners', 'promise'),
          ...Object.keys(methods).map((key) => method(key, 'promise')),
        ],
      })),
      nativePromise: async (plugin: string, name: string, options: unknown) => {
        if (name === 'removeListener') {
          listeners.delete((options as { callbackId: string }).callbackId)
          return
        }
        if (name === 'removeAllListeners') {
          for (const [id, { event }] of listeners) if (event.startsWith(`${plugin}.`)) listeners.delete(id)
          return
        }
        return plugins[plugin]?.[name]?.(options as never)
      },
      nativeCallback: (plugin: string, _name: string, options: { eventName: string }, callback: Callback) => {
        const id = String(nextListener++)
        listeners.set(id, { event: `${plugin}.${options.eventName}`, callback })
        return id
      },
    },
  })
}
