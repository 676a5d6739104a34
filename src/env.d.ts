/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly VITE_SERVICE_URL?: string
  readonly VITE_SITE_ORIGINS?: string
  readonly VITE_ANDROID_PURCHASES?: string
  readonly VITE_RELEASE_CHANNEL?: string
  readonly VITE_MEDIA_HOSTS?: string
  readonly VITE_MEDIA_STORE_DOMAIN?: string
  readonly VITE_MEDIA_BASE_URL?: string
  readonly VITE_OPERATOR_NAME?: string
  readonly VITE_PRODUCT_EMAIL?: string
  readonly VITE_SUPPORT_EMAIL?: string
}

declare module 'virtual:texts' {
  type Locale = import('./core/messages/systemLocale').LocaleCode
  type Pack = { texts: import('./core/messages/readTexts').Texts }
  /** The texts of the start know where the others of their language are. */
  export type StartPack = Pack & { kit: object; packs: Record<string, () => Promise<Pack>> }
  const startPacks: Record<Locale, () => Promise<StartPack>>
  export default startPacks
}

// Newer than the language version in tsconfig.json, and filled in by index.html.
interface ReadonlyArray<T> {
  findLast(matches: (value: T, index: number, all: readonly T[]) => unknown): T | undefined
  findLastIndex(matches: (value: T, index: number, all: readonly T[]) => unknown): number
}
interface Array<T> {
  findLast(matches: (value: T, index: number, all: T[]) => unknown): T | undefined
  findLastIndex(matches: (value: T, index: number, all: T[]) => unknown): number
}
