/** What an ad is to be, as far as that is a setting and no question of the talk. */
export interface SaidOutput {
  outputType?: 'image' | 'video'
  ratio?: '9:16' | '16:9'
  /** As they were said, offered or not. */
  seconds?: number
  generateAudio?: boolean
}

const film = /\bvideos?\b(?! games?)|\b(?:a|short|second) (?:film|clip|movie)\b|影片|短片|[視视][頻频]|فيديو/i
const noFilm =
  /\b(?:no|not an?|instead of an?) video|(?:不要|唔要|不用|唔使|不是|唔係)(?:影片|短片|[視视][頻频])|(?:بدون|وليس|بدل) (?:ال)?فيديو/i
const landscape = /\b(?:landscape|horizontal|widescreen)\b|16 ?[:：] ?9|[橫横][向度版屏]|أفقي/i
const portrait = /\bportrait\b(?! of)|\bvertical\b|9 ?[:：] ?16|[直豎竖][向度版屏]|عمودي|رأسي/i
const music =
  /\b(?:with|add)(?: (?:some|soft|background|upbeat))* (?:music|sound|audio)\b|[有加配連连帶带](?:上|埋)?(?:背景)?(?:音[樂乐]|[聲声])|(?:مع|إضافة) (?:ال)?(?:موسيقى|صوت)/i
const silence =
  /\b(?:no|without(?: any)?) (?:music|sound|audio)\b|(?:不要|唔要|[無无沒没冇]有?)(?:背景)?(?:音[樂乐]|[聲声])|[靜静]音|(?:بدون|بلا) (?:موسيقى|صوت)/i

const NUMERALS: Partial<Record<string, number>> = { 五: 5, 十: 10, 十五: 15, five: 5, ten: 10, fifteen: 15 }
/** Noodles that are ready in ninety seconds say nothing of a film. */
const length =
  /(\b(?:in|within|under|after) (?:just |only )?)?(\d+|十?五|十|\b(?:five|ten|fifteen))[\s-]*(?:sec(?:ond)?s?\b|秒(?![內内即就出])|ثاني|ثوان)/i
const lasting = /\blong\b|[長长]|مدت|طول/i

/** Reads a text whose digits are 0 to 9. */
export function readOutput(text: string): SaidOutput {
  const [, isWait, number = ''] = length.exec(text) ?? []
  const seconds = isWait ? 0 : (NUMERALS[number.toLowerCase()] ?? Number(number))
  const isFilm = !noFilm.test(text) && (film.test(text) || (seconds > 0 && lasting.test(text)))
  const isWide = landscape.test(text)
  const hasSound = !silence.test(text)
  return {
    ...(isFilm && { outputType: 'video' }),
    ...(noFilm.test(text) && { outputType: 'image' }),
    ...(isWide !== portrait.test(text) && { ratio: isWide ? '16:9' : '9:16' }),
    ...(seconds > 0 && { seconds }),
    ...((!hasSound || music.test(text)) && { generateAudio: hasSound }),
  }
}
