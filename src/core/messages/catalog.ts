import { computed, ref } from 'vue'
import { Locale } from 'vant'
import { createI18n } from 'vue-i18n'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { arabicPluralRule, twoFormRule } from './plurals'
import { detectLocale, isLocaleCode, SUPPORTED_LOCALES, type LocaleCode } from './systemLocale'

export { detectLocale, SUPPORTED_LOCALES, type LocaleCode }

export const LOCALE_SYSTEM = 'system'
export type LocaleSetting = LocaleCode | typeof LOCALE_SYSTEM

export const LANGUAGE_OPTIONS: readonly { value: LocaleCode; label: string }[] = [
  { value: 'zh-HK', label: '繁體中文' },
  { value: 'zh-CN', label: '简体中文' },
  { value: 'en-US', label: 'English' },
  { value: 'ar', label: 'العربية' },
]

const STORAGE_KEY = 'locale'

// The first pack serves the pages before sign-in, the second everything behind it.
const entryPacks = {
  'zh-HK': () => import('./packs/zh-HK'),
  'zh-CN': () => import('./packs/zh-CN'),
  'en-US': () => import('./packs/en-US'),
  ar: () => import('./packs/ar'),
}
const shopPacks = {
  'zh-HK': () => import('./packs/zh-HK.shop'),
  'zh-CN': () => import('./packs/zh-CN.shop'),
  'en-US': () => import('./packs/en-US.shop'),
  ar: () => import('./packs/ar.shop'),
}

function readStoredLocale(): LocaleCode | null {
  const stored = phoneStorage.read(STORAGE_KEY)
  return isLocaleCode(stored) ? stored : null
}

export const localeSetting = ref<LocaleSetting>(readStoredLocale() ?? LOCALE_SYSTEM)

export const messageCatalog = createI18n({
  legacy: false,
  locale: resolveLocaleSetting(localeSetting.value) as string,
  fallbackLocale: 'en-US',
  pluralRules: {
    ar: arabicPluralRule,
    'en-US': twoFormRule,
    'zh-HK': twoFormRule,
    'zh-CN': twoFormRule,
  },
  missingWarn: import.meta.env.DEV && import.meta.env.MODE !== 'test',
  fallbackWarn: false,
  messages: {},
})

export const { t, te } = messageCatalog.global

export function currentLocale(): LocaleCode {
  return messageCatalog.global.locale.value as LocaleCode
}

export function isRtlLocale(code: string = currentLocale()): boolean {
  return code === 'ar' || code.toLowerCase().startsWith('ar-')
}

export const isRtl = computed(() => isRtlLocale())

export function resolveLocaleSetting(setting: LocaleSetting): LocaleCode {
  return setting === LOCALE_SYSTEM ? detectLocale() : setting
}

type TextScope = 'entry' | 'everything'
const kitPacks = new Map<LocaleCode, object>()
const loadedTexts = new Set<string>()

async function loadLocale(code: LocaleCode, wanted: TextScope): Promise<void> {
  const loads = [
    entryPacks[code]().then((pack) => {
      kitPacks.set(code, pack.kit)
      addTexts(code, 'entry', pack.texts)
    }),
  ]
  if (wanted === 'everything') {
    loads.push(shopPacks[code]().then((pack) => addTexts(code, 'shop', pack.texts)))
  }
  await Promise.all(loads)
}

function addTexts(code: LocaleCode, part: string, files: Record<string, object>): void {
  if (loadedTexts.has(`${code} ${part}`)) return
  loadedTexts.add(`${code} ${part}`)
  const namespaces = Object.entries(files).map(([file, texts]) => [file.split('/').at(-2), texts])
  messageCatalog.global.mergeLocaleMessage(code, Object.fromEntries(namespaces))
}

/** Fetches the texts that the next page needs, in the locale in use. */
export async function loadTexts(wanted: TextScope): Promise<void> {
  const code = currentLocale()
  await loadLocale(code, wanted)
  if (code === currentLocale()) applyLocale(code)
}

function applyLocale(code: LocaleCode): void {
  document.documentElement.lang = code
  document.documentElement.dir = isRtlLocale(code) ? 'rtl' : 'ltr'
  const pack = kitPacks.get(code)
  if (pack) Locale.use(code, pack)
}

// Without a connection no texts come, and the screen that says so wants its direction too.
applyLocale(currentLocale())

let latestSwitch = 0

/** Texts first, then language, direction and widget kit in one go: nobody sees half of a switch. */
async function switchLocale(code: LocaleCode, commit: () => boolean = () => true): Promise<boolean> {
  const turn = ++latestSwitch
  try {
    // Who signs in meanwhile finds the shop's texts there too.
    await loadLocale(code, 'everything')
  } catch {
    return false
  }
  if (turn !== latestSwitch || !commit()) return false
  messageCatalog.global.locale.value = code
  applyLocale(code)
  return true
}

/** Stores and applies a choice. False, with nothing changed, when it cannot be stored or its texts do not load. */
export function setLocalePreference(setting: LocaleSetting): Promise<boolean> {
  if (setting !== LOCALE_SYSTEM && !isLocaleCode(setting)) return Promise.resolve(false)
  return switchLocale(resolveLocaleSetting(setting), () => {
    const isKept =
      setting === LOCALE_SYSTEM ? phoneStorage.remove(STORAGE_KEY) : phoneStorage.write(STORAGE_KEY, setting)
    if (isKept) localeSetting.value = setting
    return isKept
  })
}

globalThis.addEventListener?.('languagechange', () => {
  if (localeSetting.value === LOCALE_SYSTEM) void switchLocale(detectLocale())
})
