import { MEDIA } from '../core/answers'
import type { Store } from '../shop/records'

export const MEI = 1
/** The mall's only store. */
export const HARBOUR_MALL = 13
export const LOGO = 'logo.png'

const store = { accountId: MEI, industry: 'food', logoUrl: MEDIA + LOGO, images: [MEDIA + LOGO] }

export const nathanRoad: Store = {
  ...store,
  id: 11,
  name: 'Nathan Road',
  address: '九龍油麻地彌敦道 530 號地下',
  intro: '手打麵，午市最忙。',
}
/** Of who changes to a smaller plan. */
export const cornerCafe: Store = {
  id: 14,
  accountId: 7,
  name: 'Corner Café',
  industry: 'food',
  address: '上環太平山街 21 號',
  intro: '',
  logoUrl: '',
  images: [],
}
export const tseungKwanO: Store = {
  ...store,
  id: 12,
  name: 'Tseung Kwan O',
  address: '將軍澳唐德街 9 號商場 2 樓 215 舖',
  intro: '',
}
