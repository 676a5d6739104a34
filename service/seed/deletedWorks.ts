import type { PictureName } from '../media/artwork/pictures'
import type { PaletteName } from '../media/artwork/themes'
import { MEI, nathanRoad, tseungKwanO } from './stores'
import { tall, wide, worksOf, type Work } from './work'

type Row = readonly [
  storeId: number,
  picture: PictureName,
  palette: PaletteName,
  name: string,
  line: string,
  madeBy?: Work['madeBy'],
]

const ROAD = nathanRoad.id
const MALL = tseungKwanO.id

/** The last one deleted comes first. */
const rows: readonly Row[] = [
  [ROAD, 'noodles', 'ember', 'Beef noodles, old price', 'With a free cold drink'],
  [ROAD, 'dessert', 'rose', '芒果糯米糍', '每日限量二十份'],
  [MALL, 'coffee', 'cocoa', 'Coffee before ten', 'A latte for HK$20'],
  [0, 'shop', 'sky', 'Closed on Tuesday', 'We are back on Wednesday'],
  [ROAD, 'gift', 'ember', '中秋月餅預訂', '九月十日截止', 'canvas'],
  [MALL, 'rice', 'sun', '燒味雙拼飯', '午市另送例湯'],
  [ROAD, 'icedTea', 'mint', 'Summer drinks, second glass', 'Half price until August', 'uploaded film'],
  [ROAD, 'breakfast', 'cream', 'Sunday breakfast', 'Until noon'],
  [0, 'offer', 'sky', 'Opening week', 'Everything for a tenth less'],
  [MALL, 'wonton', 'jade', '雲吞麵外賣自取', '網上落單，十分鐘取餐'],
  [ROAD, 'fishBalls', 'night', 'Late night snacks', 'From ten until we close'],
  [ROAD, 'clayPot', 'ember', '冬日煲仔飯', '晚市六時起供應'],
  [MALL, 'milkTea', 'rose', 'Milk tea and a bun', 'From two to five'],
  [ROAD, 'dumplings', 'jade', '冬至餃子', '一打 HK$50，可預訂'],
  [0, 'gift', 'rose', 'Mother’s Day table', 'Call us to book', 'uploaded film'],
  [MALL, 'cupcake', 'night', 'Birthday cakes to order', 'Two days ahead'],
  [ROAD, 'pineappleBun', 'sky', '菠蘿油出爐時間', '早上八時、下午三時'],
  [ROAD, 'noodles', 'cream', 'Noodles for the marathon', 'Runners eat for half', 'canvas'],
  [MALL, 'offer', 'sun', '開張誌慶', '首一百位半價'],
  [ROAD, 'clock', 'sky', 'Winter hours', 'From eight until nine'],
  [0, 'coffee', 'cream', 'Free refills', 'Every weekday morning'],
  [ROAD, 'icedTea', 'sun', '凍檸茶買一送一', '只限星期一'],
  [MALL, 'breakfast', 'cream', 'School holiday breakfast', 'Children eat free'],
  [ROAD, 'rice', 'sky', '打工仔飯盒', 'HK$45 連飲品'],
  [ROAD, 'gift', 'jade', 'Christmas vouchers', 'A gift for every guest'],
]

/** What Mei has thrown away: more than a page of the recycle bin. */
export const deletedWorks: readonly Work[] = rows.map(
  ([storeId, picture, palette, name, line, madeBy = 'upload'], index) => {
    const draw = index % 3 ? tall : wide
    const daysOld = 30 + index * 9
    return worksOf(MEI, storeId)(161 + index, daysOld, madeBy, name, draw(picture, palette, name, line), {
      deletedDaysAgo: 0.2 + index * 1.7,
    })
  },
)
