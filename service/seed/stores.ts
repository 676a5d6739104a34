import { MEDIA } from '../core/answers'
import type { Product, Store } from '../shop/records'

export const MEI = 1
export const LOGO = 'logo.png'

const store = { accountId: MEI, industry: 'food', logoUrl: MEDIA + LOGO, images: [MEDIA + LOGO] }

export const nathanRoad: Store = {
  ...store,
  id: 11,
  name: 'Nathan Road',
  address: '九龍油麻地彌敦道 530 號地下',
  intro: '手打麵，午市最忙。',
}
export const tseungKwanO: Store = {
  ...store,
  id: 12,
  name: 'Tseung Kwan O',
  address: '將軍澳唐德街 9 號商場 2 樓 215 舖',
  intro: '',
}

const menu: readonly [string, number][] = [
  ['招牌牛肉麵', 52],
  ['煲仔飯', 68],
  ['雲吞麵', 42],
  ['凍檸茶', 22],
]

/** Both kitchens cook the same dishes. */
export const products: readonly Product[] = [nathanRoad, tseungKwanO].flatMap((shop, index) =>
  menu.map(([name, price], row) => ({
    ...{ id: 301 + index * menu.length + row, accountId: MEI, storeId: shop.id, name, price },
  })),
)
