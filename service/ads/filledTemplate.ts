import { MEDIA } from '../core/answers'
import type { Medium } from '../media/records'
import { designOf } from '../templates/samples'
import { say } from '../templates/words'
import type { Brief } from './briefs'

const SHAPES = { '9:16': 'vertical', '16:9': 'horizontal' } as const
/** Where the products have no places of their own. */
const MOST_ROWS = 36
const today = say('今日精選', '今日精选', 'Today’s picks', 'مختارات اليوم')

type Filling = Pick<Brief, 'brand' | 'lines' | 'items' | 'photo' | 'logo' | 'character'>

const fileOf = (url: string) => (url.startsWith(MEDIA) ? (url.slice(MEDIA.length).split('?')[0] ?? '') : '')

/** The ad that a template makes of a brief; undefined for a template or a shape that is not known. */
export function fillTemplate(
  key: string,
  brief: Filling,
  ratio: string,
  language: string,
): Medium | undefined {
  const design = designOf(key)
  const shape = SHAPES[ratio as keyof typeof SHAPES]
  if (!design || !shape) return undefined

  const { sample, slots } = design
  const picks = today[language as keyof typeof today] ?? today['zh-HK']
  const picture = sample?.picture ?? sample?.goods?.[0]?.picture ?? 'noodles'
  const alone = { name: '', price: '', photo: brief.photo }
  const items = brief.items.length > 0 ? brief.items.slice(0, slots?.length ?? MOST_ROWS) : [alone]
  const [headline = '', line = brief.brand] = brief.lines
  // Without words of the merchant's own, the brief only lists the products.
  const isList = items.length > 1 && items.every(({ name }) => headline.includes(name))
  return {
    kind: 'filled',
    showcase: {
      shape,
      look: sample?.look ?? 'sky',
      headline: isList ? picks : headline || items[0]?.name || picks,
      line,
      offers: items.map(({ name, price }) => ({ name, price, picture })),
      slots,
    },
    photos: items.map(({ photo }) => fileOf(photo)),
    logo: fileOf(brief.logo),
    character: fileOf(brief.character),
  }
}
