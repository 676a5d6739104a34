import type { LocaleCode } from '@/core/messages/catalog'

export type Words = Readonly<Record<LocaleCode, string>>

export function say(zhHK: string, zhCN: string, en: string, ar: string): Words {
  return { 'zh-HK': zhHK, 'zh-CN': zhCN, 'en-US': en, ar }
}

/** As the service lists them: a text in four languages stands in four fields. */
export function inFourFields<Field extends string>(field: Field, words: Words) {
  return {
    [`${field}ZhHK`]: words['zh-HK'],
    [`${field}ZhCN`]: words['zh-CN'],
    [`${field}EnUS`]: words['en-US'],
    [`${field}Ar`]: words.ar,
  } as Record<`${Field}${'ZhHK' | 'ZhCN' | 'EnUS' | 'Ar'}`, string>
}
