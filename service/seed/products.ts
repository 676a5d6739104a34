import type { ProductMediaItem } from '@/products/productRecord'
import type { Account } from '../account/records'
import { MEDIA } from '../core/answers'
import type { State } from '../core/state'
import { HOUR } from '../core/time'
import type { DishName } from '../media/artwork/dishes'
import { ROOMS, type RoomName } from '../media/artwork/goods'
import type { ShowcasePicture } from '../media/artwork/showcasePictures'
import type { Medium } from '../media/records'
import type { Product, ProductCategory, Store } from '../shop/records'
import { HARBOUR_MALL, MEI, nathanRoad, tseungKwanO } from './stores'

type Details = Partial<Omit<Product, 'id' | 'name'>>
/** A dish, or a thing and the room where it was taken. */
type Photo = DishName | readonly [picture: ShowcasePicture, room: RoomName]
type Dish = readonly [name: string, nameForeign: string, price: number, photo: Photo, details?: Details]

/** By category; what stands under the empty name has none. */
const menu: readonly (readonly [category: string, dishes: readonly Dish[]])[] = [
  [
    '麵食',
    [
      [
        '招牌牛肉麵',
        'Signature beef noodles',
        52,
        'beefNoodles',
        {
          description: '牛腱慢火燉足四小時，配每日手打麵條。',
          spicyLevel: 1,
          tasteTags: ['鮮香'],
          portions: [
            { name: '小份', price: 52, discountPrice: 0, memberPrice: 48 },
            { name: '大份', price: 62, discountPrice: 0, memberPrice: 58 },
          ],
        },
      ],
      ['雲吞麵', 'Wonton noodles', 42, 'wontonNoodles', { description: '鮮蝦手包，每日新鮮。' }],
      ['牛腩麵', 'Beef brisket noodles', 56, 'brisketNoodles', { discountPrice: 48 }],
      ['擔擔麵', 'Dan dan noodles', 48, 'danDanNoodles', { spicyLevel: 4, tasteTags: ['麻辣'] }],
      ['炸醬麵', 'Noodles with minced pork', 46, 'porkSauceNoodles'],
      ['蔥油拌麵', 'Scallion oil noodles', 38, 'scallionNoodles'],
      ['雜菜湯麵', 'Vegetable noodle soup', 40, 'vegetableNoodles'],
      ['魚蛋河粉', 'Fish ball rice noodles', 44, 'fishBallNoodles', { discountPrice: 39 }],
    ],
  ],
  [
    '飯類',
    [
      ['臘味煲仔飯', 'Clay pot rice with cured meat', 68, 'clayPotRice', { memberPrice: 62 }],
      ['滷肉飯', 'Braised pork rice', 46, 'porkRice'],
      ['咖喱牛腩飯', 'Curry beef brisket rice', 58, 'curryRice', { spicyLevel: 2 }],
      ['揚州炒飯', 'Yangzhou fried rice', 52, 'friedRice'],
    ],
  ],
  [
    '小食',
    [
      ['小籠包（四件）', 'Soup dumplings, four pieces', 36, 'soupDumplings'],
      ['鮮蝦雲吞（六件）', 'Shrimp wontons, six pieces', 34, 'wontons'],
      ['咖喱魚蛋', 'Curry fish balls', 24, 'curryFishBalls', { spicyLevel: 2 }],
      ['蠔油時菜', 'Greens with oyster sauce', 28, 'greens'],
      ['菠蘿油', 'Pineapple bun with butter', 18, ['pineappleBun', 'sage'], { discountPrice: 15 }],
    ],
  ],
  [
    '飲品',
    [
      ['凍檸茶', 'Iced lemon tea', 22, ['icedTea', 'mint'], { discountPrice: 18 }],
      ['凍奶茶', 'Iced milk tea', 20, ['milkTea', 'sky']],
      ['熱奶茶', 'Hot milk tea', 18, ['coffee', 'sand']],
      ['珍珠奶茶', 'Bubble tea', 24, ['bubbleTea', 'rose']],
      ['紅豆冰', 'Red bean ice', 26, ['dessert', 'night']],
    ],
  ],
  ['節日限定', []],
  [
    '',
    [
      ['時令海鮮麵', 'Noodles with the day’s seafood', 0, 'seafoodNoodles', { priceOnRequest: true }],
      ['例湯', 'Soup of the day', 0, 'houseSoup'],
    ],
  ],
]

/** Of each line every kind comes in every form, which makes more than two hundred. */
const mallLines: readonly {
  category: string
  price: number
  picture: ShowcasePicture
  kinds: readonly string[]
  forms: readonly string[]
}[] = [
  {
    category: 'Coffee and tea',
    price: 32,
    picture: 'coffee',
    kinds: ['Latte', 'Mocha', 'Cappuccino', 'Flat white', 'Americano', 'Cortado'],
    forms: ['small', 'regular', 'large'],
  },
  {
    category: 'Coffee and tea',
    price: 28,
    picture: 'bubbleTea',
    kinds: ['Taro', 'Matcha', 'Mango', 'Brown sugar', 'Lychee', 'Oolong'].map((kind) => `${kind} bubble tea`),
    forms: ['small', 'regular', 'large'],
  },
  {
    category: 'Bakery',
    price: 34,
    picture: 'cupcake',
    kinds: ['Vanilla', 'Lemon', 'Raspberry', 'Chocolate', 'Coffee', 'Coconut'].map(
      (kind) => `${kind} cupcake`,
    ),
    forms: ['single', 'box of four', 'box of twelve'],
  },
  {
    category: 'Bakery',
    price: 18,
    picture: 'pineappleBun',
    kinds: ['Butter', 'Custard', 'Cheese', 'Red bean', 'Sesame', 'Ham'].map((kind) => `${kind} bun`),
    forms: ['fresh', 'with coffee', 'bag of six'],
  },
  {
    category: 'Food hall',
    price: 58,
    picture: 'burger',
    kinds: ['House', 'Cheese', 'Chicken', 'Fish', 'Mushroom', 'Smoky'].map((kind) => `${kind} burger`),
    forms: ['single', 'double', 'with fries'],
  },
  {
    category: 'Food hall',
    price: 42,
    picture: 'sushi',
    kinds: ['Salmon', 'Tuna', 'Eel', 'Prawn', 'Scallop', 'Avocado'].map((kind) => `${kind} sushi`),
    forms: ['two pieces', 'six pieces', 'to share'],
  },
  {
    category: 'Flowers',
    price: 168,
    picture: 'bouquet',
    kinds: ['Rose', 'Peony', 'Tulip', 'Lily', 'Carnation', 'Garden'].map((kind) => `${kind} bouquet`),
    forms: ['small', 'medium', 'large'],
  },
  {
    category: 'Perfume',
    price: 420,
    picture: 'perfume',
    kinds: ['Orange blossom', 'White musk', 'Cedar', 'Fig leaf', 'Jasmine', 'Oud'],
    forms: ['30 ml', '50 ml', '100 ml'],
  },
  {
    category: 'Shoes',
    price: 560,
    picture: 'sneaker',
    kinds: ['Harbour', 'Peak', 'Tram', 'Ferry', 'Market', 'Night'].map((kind) => `${kind} trainers`),
    forms: ['for women', 'for men', 'for children'],
  },
  {
    category: 'Gifts',
    price: 128,
    picture: 'gift',
    kinds: ['Birthday', 'Wedding', 'New Year', 'Thank-you', 'Baby', 'Farewell'].map(
      (kind) => `${kind} gift box`,
    ),
    forms: ['small', 'medium', 'large'],
  },
  {
    category: 'Gifts',
    price: 88,
    picture: 'dates',
    kinds: ['Medjool', 'Ajwa', 'Sukkari', 'Almond', 'Pistachio', 'Orange'].map((kind) => `${kind} dates`),
    forms: ['250 g', '500 g', '1 kg'],
  },
  {
    category: 'Gifts',
    price: 240,
    picture: 'lantern',
    kinds: ['Brass', 'Copper', 'Amber', 'Crescent', 'Star', 'Garden'].map((kind) => `${kind} lantern`),
    forms: ['small', 'medium', 'large'],
  },
]

type Seeded = Pick<State, 'products' | 'productCategories' | 'media'>

function categoriesOf(
  { id: storeId, accountId }: Pick<Store, 'id' | 'accountId'>,
  names: readonly string[],
  firstId: number,
): ProductCategory[] {
  return names.map((name, index) => ({
    id: firstId + index,
    accountId,
    storeId,
    name,
    sortOrder: index + 1,
  }))
}

const fileOf = (photo: Photo) => `product-${typeof photo === 'string' ? photo : photo.join('-')}.jpg`
const photoUrl = (photo: Photo) => MEDIA + fileOf(photo)

function mediumOf(photo: Photo): Medium {
  if (typeof photo === 'string') return { kind: 'dish', dish: photo }
  const [picture, room] = photo
  return { kind: 'goods', picture, room }
}

function photosOf(photos: readonly Photo[]): Record<string, Medium> {
  return Object.fromEntries(photos.map((photo) => [fileOf(photo), mediumOf(photo)]))
}

const NOODLE_FILM = 'product-noodles.mp4'
const TEA_FILM = 'product-iced-tea.mp4'
const films: Record<string, Medium> = {
  [NOODLE_FILM]: { kind: 'film', picture: 'noodles', shape: 'landscape' },
  [TEA_FILM]: { kind: 'film', picture: 'icedTea', shape: 'landscape' },
}

/** A few dishes have more than a photo; the tea's film is its cover. */
function mediaOf(dish: string, url: string): ProductMediaItem[] {
  const photo = { type: 'image', url } as const
  switch (dish) {
    case '招牌牛肉麵':
      return [
        photo,
        { type: 'image', url: photoUrl('brisketNoodles') },
        { type: 'video', url: MEDIA + NOODLE_FILM },
      ]
    case '凍檸茶':
      return [{ type: 'video', url: MEDIA + TEA_FILM }, photo]
    default:
      return [photo]
  }
}

/** Both of Mei's kitchens cook the same dishes; the smaller one sells noodles and drinks only. */
function seedMenu(start: number, store: Store, categories: readonly ProductCategory[], firstId: number) {
  const dishes = menu
    .filter(([name]) => name === '' || categories.some((category) => category.name === name))
    .flatMap(([name, its]) => its.map((dish) => [name, dish] as const))
  return dishes.map(([category, [name, nameForeign, price, photo, details]], index): Product => {
    return {
      id: firstId + index,
      accountId: MEI,
      storeId: store.id,
      categoryId: categories.find((one) => one.name === category)?.id ?? 0,
      name,
      nameForeign,
      templateType: 'food',
      price,
      priceOnRequest: false,
      media: mediaOf(name, photoUrl(photo)),
      updatedAt: start - index * HOUR,
      ...details,
    }
  })
}

/** As an earlier release kept them: lists as texts, and no word about a price on request. */
function asKeptEarlier(product: Product): Product {
  const { priceOnRequest: _, ...kept } = product
  return { ...kept, media: JSON.stringify(product.media), tasteTags: '["偏甜"]', portions: '[]' }
}

function seedMall(start: number, { id: accountId }: Account): Seeded {
  const storeId = HARBOUR_MALL
  const names = [...new Set(mallLines.map(({ category }) => category))]
  const productCategories = categoriesOf({ id: storeId, accountId }, names, 371)
  const goods = mallLines.flatMap(({ category, price, picture, kinds, forms }) =>
    kinds.flatMap((kind, row) =>
      forms.map((form, size) => ({
        category,
        name: `${kind}, ${form}`,
        price: Math.round(price * (1 + size * 0.4) + row * 2),
        photo: [picture, ROOMS[row] ?? 'sky'] as const,
      })),
    ),
  )
  return {
    productCategories,
    products: goods.map(({ category, name, price, photo }, index) => ({
      id: 701 + index,
      accountId,
      storeId,
      categoryId: productCategories.find((one) => one.name === category)?.id ?? 0,
      name,
      templateType: 'retail',
      price,
      priceOnRequest: false,
      media: [{ type: 'image', url: photoUrl(photo) }],
      updatedAt: start - index * HOUR,
    })),
    media: photosOf(goods.map(({ photo }) => photo)),
  }
}

const sections = menu.map(([name]) => name).filter(Boolean)
/** Made for each world: they can be renamed. */
const roadCategories = () => categoriesOf(nathanRoad, sections, 351)
const roadDishes = (start: number) => seedMenu(start, nathanRoad, roadCategories(), 301)

/** A dish of the larger kitchen as an ad lists it. */
export function dishNamed(name: string) {
  const dish = roadDishes(0).find((one) => one.name === name)
  if (!dish) return undefined
  const { id: productId, categoryId } = dish
  const category = roadCategories().find(({ id }) => id === categoryId)?.name ?? ''
  const photo = menu.flatMap(([, its]) => its).find(([itsName]) => itsName === name)?.[3]
  return { productId, categoryId, category, image: photo ? photoUrl(photo) : '' }
}

export function seedProducts(start: number, mallOwner: Account): Seeded {
  const smallCategories = categoriesOf(tseungKwanO, ['麵食', '飲品'], 361)
  const dishes = [...roadDishes(start), ...seedMenu(start, tseungKwanO, smallCategories, 331)]
  const goods = seedMall(start, mallOwner)
  return {
    products: [
      ...dishes.map((dish) => (dish.name === '凍奶茶' ? asKeptEarlier(dish) : dish)),
      ...goods.products,
    ],
    productCategories: [...roadCategories(), ...smallCategories, ...goods.productCategories],
    media: {
      ...photosOf(menu.flatMap(([, its]) => its.map(([, , , photo]) => photo))),
      ...films,
      ...goods.media,
    },
  }
}
