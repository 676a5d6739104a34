import sharp from 'sharp'

export interface Lettering {
  text: string
  colour: string
  size: number
  width: number
  /** Tallest it may get; the letters shrink until it fits. */
  height?: number
  weight?: 'bold' | 'normal'
  align?: 'start' | 'centre'
  family?: 'sans' | 'serif'
}

export interface Piece {
  input: Buffer
  width: number
  height: number
}

export const FAMILIES = {
  sans: 'Noto Sans,Noto Sans CJK HK,Noto Sans Arabic,PingFang HK,Microsoft JhengHei,sans-serif',
  serif: 'Noto Serif,Noto Serif CJK HK,Noto Naskh Arabic,Songti TC,PMingLiU,serif',
}
/** A long word first gets smaller letters. In letters that are small already it goes on in the next line. */
const BREAKS_BELOW = 24
const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** Chinese may break between any two characters; joined ones keep a word on one line. */
function keepWordsWhole(text: string): string {
  return [...words.segment(text)].map(({ segment }) => [...segment].join('\u2060')).join('')
}

export const escape = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** Text as a picture, wrapped to a width by the system's own text engine, so that every script comes out right. */
export async function letter(lettering: Lettering): Promise<Piece> {
  const {
    text,
    colour,
    size,
    width,
    height = Infinity,
    weight = 'bold',
    align = 'start',
    family = 'sans',
  } = lettering
  const isArabic = /\p{Script=Arabic}/u.test(text)
  const isChinese = /\p{Script=Han}/u.test(text)
  const { data, info } = await sharp({
    text: {
      text: `<span foreground="${colour}">${escape(isChinese ? keepWordsWhole(text) : text)}</span>`,
      font: `${FAMILIES[family]} ${weight} ${Math.round(size)}`,
      dpi: 72,
      width: Math.round(width),
      // The engine's "left" is the side where a text begins.
      align: align === 'centre' ? 'centre' : 'left',
      spacing: Math.round(size * (isArabic ? -0.35 : -0.12)),
      wrap: size < BREAKS_BELOW ? 'word-char' : 'word',
      rgba: true,
    },
  })
    .png()
    .toBuffer({ resolveWithObject: true })
  const isTooBig = info.height > height || info.width > width * 1.02
  if (isTooBig && size > 12) return letter({ ...lettering, size: size * 0.88 })
  return { input: data, width: info.width, height: info.height }
}
