import { MEI, nathanRoad, tseungKwanO } from './stores'
import { tall, wide, worksOf, type Item, type Work } from './work'

const road = worksOf(MEI, nathanRoad.id)
const mall = worksOf(MEI, tseungKwanO.id)
const anywhere = worksOf(MEI, 0)

const BRAND = '美姐麵家'
const priced = (name: string, price: string) => [[name, price]] as const

const teaTimeSet: Item[] = [
  ['蔥油拌麵', 'HK$38'],
  ['小籠包（四件）', 'HK$36'],
  ['菠蘿油', 'HK$18'],
  ['凍奶茶', 'HK$20'],
]
const noodleMenu: Item[] = [
  ['雲吞麵', 'HK$42'],
  ['牛腩麵', 'HK$48'],
  ['擔擔麵', 'HK$48'],
  ['炸醬麵', 'HK$46'],
  ['蔥油拌麵', 'HK$38'],
]
const weekendMenu: Item[] = [
  ['招牌牛肉麵', 'HK$52'],
  ['雲吞麵', 'HK$42'],
  ['牛腩麵', 'HK$48'],
]
const lateSupper: Item[] = [
  ['Wonton noodles', 'HK$42'],
  ['Fish ball noodles', 'HK$38'],
]
const riceMenu: Item[] = [
  ['咖喱牛腩飯', 'HK$58'],
  ['滷肉飯', 'HK$46'],
  ['臘味煲仔飯', 'HK$68'],
]

export const meisWorks: readonly Work[] = [
  road(
    121,
    1,
    'ai',
    '招牌雲吞麵',
    tall('wonton', 'jade', '招牌雲吞麵', '鮮蝦手包，每日新鮮', priced('雲吞麵', 'HK$42')),
  ),
  road(
    122,
    2,
    'canvas',
    'Pineapple bun, fresh at 3',
    wide(
      'pineappleBun',
      'sky',
      'Fresh at three',
      'Pineapple buns with cold butter',
      priced('Pineapple bun', 'HK$18'),
    ),
  ),
  road(
    103,
    3,
    'ai',
    'Iced lemon tea',
    tall('icedTea', 'mint', 'Iced lemon tea', 'Freshly pressed, all day', priced('Iced lemon tea', 'HK$22')),
  ),
  road(
    123,
    3.2,
    'still generating',
    'New Year set for two',
    wide('gift', 'ember', 'New Year set', 'For two'),
  ),
  road(124, 4, 'ai film', 'Noodles from the wok', wide('noodles', 'ember', 'From the wok', 'All day')),
  road(
    125,
    4.5,
    'upload',
    '珍珠奶茶，第二杯半價',
    tall('milkTea', 'rose', '第二杯半價', '珍珠奶茶，下午二時至五時', priced('珍珠奶茶', 'HK$24'), BRAND),
  ),
  road(102, 5, 'ai', 'Tea time set', wide('coffee', 'cocoa', '下午茶餐', '每日新鮮製作', teaTimeSet, BRAND)),
  road(
    126,
    5.5,
    'ai',
    '咖喱魚蛋',
    tall('fishBalls', 'night', '咖喱魚蛋', '三串，即炸即食', priced('魚蛋', 'HK$15')),
    { alsoIn: ['sun', 'ember'] },
  ),
  road(
    101,
    6,
    'ai',
    'Beef noodles, lunch',
    wide('noodles', 'ember', 'Beef noodles', 'With a free cold drink', priced('Beef noodles', 'HK$52')),
    { earlierIds: [151, 152] },
  ),
  road(
    152,
    34,
    'ai',
    'Beef noodles, lunch',
    wide('noodles', 'sun', 'Beef noodles', 'Until three, with tea', priced('Beef noodles', 'HK$48')),
    { earlierIds: [151] },
  ),
  road(
    151,
    62,
    'ai',
    'Beef noodles',
    wide('noodles', 'cream', 'Beef noodles', 'Made by hand', priced('Beef noodles', 'HK$46')),
  ),
  road(
    127,
    7,
    'layout',
    'Noodle menu, portrait',
    tall('noodles', 'cream', '手打麵', '全日供應', noodleMenu, BRAND),
  ),
  road(
    128,
    8,
    'ai',
    'Clay pot rice, evenings',
    wide('clayPot', 'jade', 'Clay pot rice', 'From six, made to order', priced('Clay pot rice', 'HK$68')),
    { status: 'reviewing' },
  ),
  road(129, 9, 'ai film', 'Iced tea, five seconds', tall('icedTea', 'mint', 'Iced tea', 'All day')),
  road(
    130,
    10,
    'upload',
    'Ten dumplings',
    tall('dumplings', 'jade', 'Ten dumplings', 'Folded by hand this morning', priced('Dumplings', 'HK$48')),
  ),
  road(131, 11, 'failed', 'Rainy day deal', tall('offer', 'sky', 'Rainy day deal', 'Soup for half')),
  road(
    132,
    13,
    'canvas',
    '營業時間',
    wide('clock', 'sky', '營業時間', '早上七時至晚上十時，全年無休', [], BRAND),
  ),
  road(133, 15, 'layout', 'Rice menu', wide('rice', 'sky', '碟頭飯', '午市另送例湯', riceMenu, BRAND)),
  road(
    134,
    17,
    'ai',
    'Breakfast before eleven',
    tall('breakfast', 'cream', 'Breakfast', 'Before eleven, with coffee', priced('Breakfast', 'HK$36')),
    { status: 'approved' },
  ),
  road(
    135,
    19,
    'layout without pictures',
    'Weekend menu',
    tall('rice', 'sun', 'Weekend menu', '', weekendMenu),
    { isKeptAsText: true },
  ),
  road(136, 21, 'uploaded film', 'A look into our kitchen', wide('shop', 'sky', 'Our kitchen', ''), {
    isListedOnly: true,
    status: 'published',
  }),
  road(
    146,
    23,
    'unfinished',
    'Late supper',
    tall('wonton', 'night', 'Late supper', 'Open until two in the morning', lateSupper),
  ),
  road(137, 24, 'ai', '學生優惠', wide('offer', 'rose', '學生優惠', '憑學生證，所有麵食九折'), {
    status: 'rejected',
  }),
  road(
    138,
    40,
    'upload',
    'Moon festival gifts',
    tall('gift', 'ember', 'Moon festival', 'Order your gift box today', priced('Gift box', 'HK$188')),
    { status: 'expired' },
  ),
  road(139, 160, 'earlier release', 'Summer drinks', tall('icedTea', 'sun', 'Summer drinks', '')),

  mall(
    104,
    2,
    'upload',
    '紅豆冰，消暑甜品',
    tall('dessert', 'rose', '紅豆冰', '消暑甜品，全日供應', priced('紅豆冰', 'HK$28'), BRAND),
  ),
  mall(
    141,
    8,
    'ai',
    'Wonton noodles to go',
    wide('wonton', 'ember', 'Noodles to go', 'Ready in five minutes', priced('Wonton noodles', 'HK$42')),
  ),
  mall(
    105,
    12,
    'ai',
    'Morning set',
    wide('breakfast', 'cream', 'Morning set', 'With coffee or tea', priced('Morning set', 'HK$32')),
    { isListedOnly: true, status: 'published' },
  ),
  mall(
    142,
    20,
    'ai',
    'Latte and a bun',
    tall('coffee', 'cream', 'Latte and a bun', 'Until noon', priced('Latte and a bun', 'HK$38')),
    { status: 'offline' },
  ),

  anywhere(
    106,
    18,
    'upload',
    'Cake o’clock',
    tall('cupcake', 'night', 'Cake o’clock', 'Fresh from our oven', priced('Cupcake', 'HK$34')),
  ),
  anywhere(
    143,
    26,
    'canvas',
    'We are hiring',
    wide('shop', 'cream', 'Join our kitchen', 'Ask at the counter', [], BRAND),
    { isListedOnly: true, status: 'published' },
  ),
  anywhere(144, 30, 'uploaded film', 'Welcome, portrait', tall('shop', 'sky', 'Welcome', '')),
  anywhere(145, 45, 'ai', 'Gift cards', tall('gift', 'jade', 'Gift cards', 'From HK$100, at the counter'), {
    isKeptAsText: true,
  }),
]
