import type { MessageContext, MessageFunction } from 'vue-i18n'

export interface Texts {
  readonly [key: string]: string | Texts
}
interface ReadableTexts {
  [key: string]: MessageFunction | ReadableTexts
}

/** A text is given as letters or, where links stand in it, as pieces of a page. The types leave out what joins either. */
type TextContext = MessageContext & {
  interpolate: (value: unknown) => string
  normalize: (parts: string[]) => string
}

const arabicLetter = /\p{Script=Arabic}/u
const letter = /\p{Letter}/u

/** A name keeps its own order in a sentence that runs the other way: "50% off" doesn't become "off %50". */
function keepOrder(value: unknown, text: string): unknown {
  if (typeof value !== 'string' || !letter.test(value)) return value
  return arabicLetter.test(value) === arabicLetter.test(text) ? value : `\u2068${value}\u2069`
}

const marks = /(\{'[^']*'\}|\{\w+\}|\s*\|\s*)/

/** Knows `{name}` for a value, bars between plural forms, and `{'|'}` for a sign that stands for itself. */
export function readTexts(texts: Texts): ReadableTexts {
  const entries = Object.entries(texts).map(([key, value]) => [
    key,
    typeof value === 'string' ? readText(value) : readTexts(value),
  ])
  return Object.fromEntries(entries)
}

const readBefore = new Map<string, MessageFunction>()

/** A text that two pages bring stays the same function, so that what shows it is not drawn again. */
function readText(text: string): MessageFunction {
  const known = readBefore.get(text) ?? messageOf(text)
  readBefore.set(text, known)
  return known
}

function messageOf(text: string): MessageFunction {
  let forms: ReturnType<typeof splitText> | undefined
  return (context: MessageContext) => {
    const { plural, named, interpolate, normalize } = context as TextContext
    forms ??= splitText(text)
    const [first = '', ...others] = forms.map((parts) =>
      normalize(
        parts.map(({ letters, name }) => (name ? interpolate(keepOrder(named(name), text)) : letters)),
      ),
    )
    return others.length ? plural([first, ...others]) : first
  }
}

function splitText(text: string): { letters: string; name?: string }[][] {
  const forms: ReturnType<typeof splitText> = [[]]
  for (const part of text.split(marks)) {
    const [, sign, name] = part.match(/^\{(?:'(.*)'|(\w+))\}$/) ?? []
    if (part.trim() === '|') forms.push([])
    else if (part) forms.at(-1)?.push({ letters: sign ?? part, name })
  }
  return forms
}
