import { computed, ref } from 'vue'
import { Locale } from 'vant'
import { createI18n } from 'vue-i18n'
import startPacks, { type StartPack } from 'virtual:texts'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { arabicPluralRule, twoFormRule } from './plurals'
import { readTexts, type Texts } from './readTexts'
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
  // A browser test fails when a page asks for a text that it was not given.
  missing: import.meta.env.MODE === 'trial' ? (_, key) => console.error(`No text: ${key}`) : undefined,
  messages: {},
})

export const { t, te } = messageCatalog.global
export type Translate = typeof t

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

const starts = new Map<LocaleCode, StartPack>()
const loadedPacks = new Set<object>()
// What the screen and the kept pages show: a change of language brings all of it along.
const packsInUse = new Set<string>()

function addTexts(code: LocaleCode, pack: Pick<StartPack, 'texts'>): void {
  if (loadedPacks.has(pack)) return
  loadedPacks.add(pack)
  messageCatalog.global.mergeLocaleMessage(code, readTexts(pack.texts))
}

async function loadLocale(code: LocaleCode, packs: Iterable<string>): Promise<void> {
  const start = starts.get(code) ?? (await startPacks[code]())
  starts.set(code, start)
  addTexts(code, start)
  const loads = [...packs].map((name) => start.packs[name]?.().then((pack) => addTexts(code, pack)))
  await Promise.all(loads)
}

/** Fetches the texts of the start, and those of a pack, in the locale in use. */
export async function loadTexts(pack?: string): Promise<void> {
  let code: LocaleCode
  do {
    code = currentLocale()
    await loadLocale(code, pack ? [pack] : [])
  } while (code !== currentLocale())
  if (pack) packsInUse.add(pack)
  applyLocale(code)
}

/** The build puts this around every later import of ours whose code names texts that the start doesn't bring. */
export async function withTexts<Module>(module: Promise<Module>, pack: string): Promise<Module> {
  const [loaded] = await Promise.all([module, loadTexts(pack)])
  return loaded
}

/**
 * Adds whole files of texts, as `import.meta.glob` finds them, in all languages. What it gives reads any of them in any
 * language, as `t` does.
 */
export async function textsInEveryLocale(
  files: Record<string, () => Promise<Texts>>,
): Promise<(locale: LocaleCode, key: string, values?: Record<string, unknown>) => string> {
  const loads = Object.entries(files).map(async ([path, load]) => {
    const [, namespace = '', locale = ''] = path.match(/(\w+)\/([\w-]+)\.json$/) ?? []
    messageCatalog.global.mergeLocaleMessage(locale, readTexts({ [namespace]: await load() }))
  })
  await Promise.all(loads)
  return (locale, key, values = {}) => t(key, values, { locale })
}

function applyLocale(code: LocaleCode): void {
  document.documentElement.lang = code
  document.documentElement.dir = isRtlLocale(code) ? 'rtl' : 'ltr'
  const start = starts.get(code)
  if (start) Locale.use(code, start.kit)
}

// Without a connection no texts come, and the screen that says so wants its direction too.
applyLocale(currentLocale())

let latestSwitch = 0

/** Fetches what the app shows just now in another language. False when it does not come. */
export async function fetchLocale(code: LocaleCode): Promise<boolean> {
  let count: number
  try {
    do {
      count = packsInUse.size
      await loadLocale(code, packsInUse)
      // A page that opened meanwhile has added to them.
    } while (count < packsInUse.size)
    return true
  } catch {
    return false
  }
}

/** Texts first, then language, direction and widget kit in one go: nobody sees half of a switch. */
async function switchLocale(code: LocaleCode, commit: () => boolean = () => true): Promise<boolean> {
  const turn = ++latestSwitch
  if (!(await fetchLocale(code)) || turn !== latestSwitch || !commit()) return false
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
