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
  export type TextPack = {
    readonly namespaces: readonly string[]
    readonly load: Record<
      Locale,
      () => Promise<{ texts: Record<string, import('./core/messages/readTexts').Texts>; kit?: object }>
    >
  }
  /** The first pack holds the texts of the start. */
  const packs: readonly [TextPack, ...TextPack[]]
  export default packs
}
