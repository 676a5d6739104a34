/*
 * Chooses a picture and a set of colours for an ad by searching its texts for known words. The
 * headline and the brief are run through an ordered table of patterns in English, Chinese and
 * Arabic, and the theme found there names one picture and a short list of palettes. A second table
 * looks for colour words in the brief, and a hit there outranks the theme's own palettes. Nothing
 * is drawn here: the result is a pair of names, and the order of both tables decides which name
 * wins.
 */
import type { PictureName } from './pictures'

/** Colours of an ad: the ground runs from the first to the second. */
export interface Palette {
  ground: readonly [string, string]
  headline: string
  line: string
  tag: string
  tagText: string
}

/**
 * Checked against Palette without being widened to it, so the keys stay literal and PaletteName is
 * the exact union of these names.
 */
export const palettes = {
  ember: {
    ground: ['#ff8a3d', '#e2342c'],
    headline: '#ffffff',
    line: '#ffe6cc',
    tag: '#ffffff',
    tagText: '#d92f27',
  },
  mint: {
    ground: ['#c9efe5', '#3aa894'],
    headline: '#0c4a40',
    line: '#17594e',
    tag: '#0c4a40',
    tagText: '#ffffff',
  },
  night: {
    ground: ['#3b2a63', '#1d1433'],
    headline: '#ffd9e8',
    line: '#cbb9ea',
    tag: '#f26a9b',
    tagText: '#ffffff',
  },
  cream: {
    ground: ['#fbeec8', '#f0d593'],
    headline: '#2c4a30',
    line: '#5b6a45',
    tag: '#2f6f4f',
    tagText: '#fff8e0',
  },
  sky: {
    ground: ['#e3ecff', '#9cbcff'],
    headline: '#16286b',
    line: '#31458f',
    tag: '#2b49e6',
    tagText: '#ffffff',
  },
  jade: {
    ground: ['#1f6b57', '#0e3a30'],
    headline: '#fdf0cd',
    line: '#c9dcc4',
    tag: '#ffcf5a',
    tagText: '#3f2c05',
  },
  rose: {
    ground: ['#ffe7dd', '#ffab95'],
    headline: '#6d1f1a',
    line: '#8d3a31',
    tag: '#c4362c',
    tagText: '#ffffff',
  },
  cocoa: {
    ground: ['#8a4b2a', '#4a2413'],
    headline: '#ffeccd',
    line: '#ebc7a0',
    tag: '#ffd27d',
    tagText: '#4a2413',
  },
  sun: {
    ground: ['#ffe27a', '#ffb627'],
    headline: '#5a2400',
    line: '#7a3d0a',
    tag: '#d92d20',
    tagText: '#ffffff',
  },
} as const satisfies Record<string, Palette>

export type PaletteName = keyof typeof palettes

interface Theme {
  /**
   * Has no g flag, so a pattern keeps no position between calls and can be tested on one text
   * after another.
   */
  words: RegExp
  picture: PictureName
  /**
   * Order counts: variant 0 takes the first name, variant 1 the second, and after the last it
   * starts over.
   */
  palettes: readonly PaletteName[]
}

// The first one whose words stand in the brief is taken; dishes come before occasions.
const THEMES: readonly Theme[] = [
  { words: /wonton|雲吞|云吞|餛飩|馄饨|وانتون/i, picture: 'wonton', palettes: ['jade', 'ember'] },
  { words: /pineapple bun|菠蘿|菠萝/i, picture: 'pineappleBun', palettes: ['cream', 'sky'] },
  {
    words: /milk tea|bubble tea|奶茶|珍珠|شاي بالحليب/i,
    picture: 'milkTea',
    palettes: ['cocoa', 'rose'],
  },
  { words: /fish ?ball|skewer|魚蛋|鱼蛋|串燒|烧烤|أسياخ/i, picture: 'fishBalls', palettes: ['sun', 'night'] },
  { words: /clay ?pot|煲仔|砂鍋|砂锅|طاجن/i, picture: 'clayPot', palettes: ['jade', 'cocoa'] },
  {
    words: /noodle|ramen|pasta|soup|麵|面条|拉面|牛肉面|粉|نودل|معكرونة|شوربة/i,
    picture: 'noodles',
    palettes: ['ember', 'cocoa'],
  },
  {
    words: /dumpling|bun|dim sum|餃|饺|包|點心|点心|小籠|小笼|燒賣|زلابية|دمبلنغ|ديم سوم/i,
    picture: 'dumplings',
    palettes: ['jade', 'cocoa'],
  },
  { words: /rice|curry|bento|飯|饭|咖喱|便當|便当|أرز|كاري/i, picture: 'rice', palettes: ['sky', 'ember'] },
  {
    words: /breakfast|morning|toast|egg|早餐|早市|多士|吐司|蛋|فطور|إفطار|صباح/i,
    picture: 'breakfast',
    palettes: ['cream', 'sun'],
  },
  {
    words: /iced|lemon|juice|cold|drink|soda|檸|柠|凍|冻|冰茶|果汁|飲品|饮品|汽水|عصير|ليمون|مثلج|مشروب/i,
    picture: 'icedTea',
    palettes: ['mint', 'sky'],
  },
  {
    words: /ice cream|dessert|sweet|red bean|甜品|雪糕|冰淇淋|紅豆|红豆|糖水|آيس كريم|حلوى|حلويات/i,
    picture: 'dessert',
    palettes: ['rose', 'night'],
  },
  {
    words: /cake|bakery|birthday|蛋糕|糕|麵包|面包|生日|كعك|كيك|مخبز/i,
    picture: 'cupcake',
    palettes: ['night', 'rose'],
  },
  {
    words: /coffee|latte|tea|cocoa|咖啡|拿鐵|拿铁|奶茶|茶|قهوة|شاي|لاتيه/i,
    picture: 'coffee',
    palettes: ['cocoa', 'cream'],
  },
  {
    words: /sale|off\b|discount|offer|save|deal|優惠|优惠|折|減|减|特價|特价|خصم|عرض|تخفيض/i,
    picture: 'offer',
    palettes: ['rose', 'sky'],
  },
  {
    words: /holiday|christmas|new year|festival|gift|聖誕|圣诞|新年|節|节|禮|礼|عيد|هدية|رمضان/i,
    picture: 'gift',
    palettes: ['jade', 'ember'],
  },
  {
    words: /hours|notice|closed|open(ing)? at|時間|时间|通告|通知|休息|暫停|暂停|營業|营业|ساعات|إشعار|مغلق/i,
    picture: 'clock',
    palettes: ['sky', 'cream'],
  },
]
const ANYTHING: Theme = { words: /./, picture: 'shop', palettes: ['sky', 'cream', 'mint'] }

/**
 * The first match in this order wins, so "dark red" gives ember and not night. The \b marks stand
 * by Latin words only, since JavaScript sees no word boundary between Chinese or Arabic letters.
 */
const COLOURS: readonly (readonly [RegExp, PaletteName])[] = [
  [/\bred\b|紅色|红色|أحمر/i, 'ember'],
  [/\bgreen\b|綠色|绿色|أخضر/i, 'jade'],
  [/\bblue\b|藍色|蓝色|أزرق/i, 'sky'],
  [/\b(purple|dark)\b|紫色|深色|黑色|بنفسجي|داكن/i, 'night'],
  [/\bpink\b|粉紅|粉色|粉红|وردي/i, 'rose'],
  [/\byellow\b|\bgold|黃色|黄色|金色|أصفر|ذهبي/i, 'sun'],
  [/\bbrown\b|啡色|棕色|بني/i, 'cocoa'],
]

/** The picture and the colours that suit an ad. The brief's first text counts first, and each variant may look different. */
export function themeOf(
  headline: string,
  brief: readonly string[],
  variant = 0,
): { picture: PictureName; palette: PaletteName } {
  // Texts without a match add nothing to the list, so its first entry belongs to the earliest text
  // that has one. Within a text the order of THEMES decides: "Wonton noodles" gives wonton, though
  // the noodles pattern matches too. An empty list falls back to ANYTHING.
  const [{ picture, palettes: suited } = ANYTHING] = [headline, ...brief].flatMap(
    (text) => THEMES.find(({ words }) => words.test(text)) ?? [],
  )
  // Read from the brief alone: a colour word in the headline changes nothing.
  const [wanted] = brief.flatMap((text) => COLOURS.find(([words]) => words.test(text))?.[1] ?? [])
  // A colour asked for is the same for all variants. Otherwise they take turns: with two palettes,
  // variant 3 gives 3 % 2 = 1, the second. An index outside the list, as from variant -1, ends at
  // sky.
  return { picture, palette: wanted ?? suited[variant % suited.length] ?? 'sky' }
}
