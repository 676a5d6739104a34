import type { LayoutSlot } from '@/templates/catalog/rows'
import { picks } from './goods'
import type { Sample, Shape } from './records'
import { say } from './words'

export interface Layout {
  number: number
  code: string
  productCount: number
  shape: Shape
  slots: readonly LayoutSlot[]
  /** Without one the app draws the layout itself. */
  sample?: Sample
}

const LOOKS = ['sun', 'festive', 'mint', 'neutral', 'sky', 'wood', 'ember', 'rose', 'pistachio'] as const

/** Rows of products; an odd one out stands first and alone. */
function productRows(count: number, shape: Shape): readonly number[] {
  const rows = {
    vertical: [[1], [1, 1], [1, 2], [2, 2], [1, 2, 2], [2, 2, 2], [1, 2, 2, 2], [2, 2, 2, 2], [3, 3, 3]],
    horizontal: [[1], [2], [3], [4], [2, 3], [3, 3], [3, 4], [4, 4], [4, 5]],
  }
  return rows[shape][count - 1] ?? [count]
}

function slotsOf(count: number, shape: Shape): LayoutSlot[] {
  const isWide = shape === 'horizontal'
  const rows = productRows(count, shape)
  const margin = isWide ? 0.03 : 0.05
  const gap = isWide ? { x: 0.014, y: 0.025 } : { x: 0.025, y: 0.014 }
  const [top, bottom] = isWide ? [0.24, 0.88] : [0.185, 0.905]
  const h = (bottom - top - gap.y * (rows.length - 1)) / rows.length
  let index = 0
  const products = rows.flatMap((columns, row) => {
    const w = (1 - 2 * margin - gap.x * (columns - 1)) / columns
    return Array.from({ length: columns }, (_, column) => ({
      key: 'product',
      x: margin + column * (w + gap.x),
      y: top + row * (h + gap.y),
      w,
      h,
      index: index++,
    }))
  })
  const label = isWide ? { x: 0.3, y: 0.07, w: 0.4, h: 0.12 } : { x: 0.08, y: 0.105, w: 0.84, h: 0.065 }
  const logo = isWide ? { x: 0.84, y: 0.06, w: 0.13, h: 0.13 } : { x: 0.4, y: 0.03, w: 0.2, h: 0.05 }
  const line = isWide ? { x: 0.2, y: 0.9, w: 0.6, h: 0.07 } : { x: 0.1, y: 0.915, w: 0.8, h: 0.04 }
  return [
    { key: 'logo', ...logo },
    { key: 'topLabel', ...label },
    ...products,
    { key: 'bottomText', ...line },
  ]
}

/** The layouts without a finished ad to show. */
const BARE = ['tpl-7prod-vertical', 'tpl-8prod-horizontal']

function layout(productCount: number, shape: Shape, number: number): Layout {
  const code = `tpl-${productCount}prod-${shape}`
  return {
    number,
    code,
    productCount,
    shape,
    slots: slotsOf(productCount, shape),
    sample: BARE.includes(code)
      ? undefined
      : {
          look: LOOKS[(productCount + (shape === 'horizontal' ? 3 : 0)) % LOOKS.length] ?? 'sun',
          headline: say('今日精選', '今日精选', 'Today’s picks', 'مختارات اليوم'),
          line: say('每日新鮮製作', '每日新鲜制作', 'Fresh every day', 'طازج كل يوم'),
          goods: [...picks.slice(productCount), ...picks.slice(0, productCount)],
        },
  }
}

export const layouts: readonly Layout[] = [
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9].map((count) => layout(count, 'vertical', count)),
  ...[1, 2, 3, 4, 6, 8].map((count) => layout(count, 'horizontal', 10 + count)),
]
