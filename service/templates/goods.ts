import type { ShowcasePicture } from '../media/artwork/showcasePictures'
import { say, type Words } from './words'

/** What the sample ads sell. Prices are in Hong Kong dollars and shown in the merchant's own currency. */
export interface Good {
  name: Words
  price: number
  picture: ShowcasePicture
}

const good = (picture: ShowcasePicture, price: number, name: Words): Good => ({ name, price, picture })

export const noodles = [
  good('noodles', 52, say('牛肉麵', '牛肉面', 'Beef noodles', 'نودلز باللحم')),
  good('noodles', 46, say('雲吞麵', '云吞面', 'Wonton noodles', 'نودلز بالوانتون')),
  good('noodles', 40, say('雜菜麵', '蔬菜面', 'Vegetable noodles', 'نودلز بالخضار')),
  good('noodles', 50, say('麻辣豬肉麵', '麻辣猪肉面', 'Spicy noodles', 'نودلز حارة')),
  good('noodles', 18, say('凍檸茶', '冻柠茶', 'Iced lemon tea', 'شاي مثلج بالليمون')),
]
export const dimSum = [
  good('dumplings', 38, say('小籠包', '小笼包', 'Soup dumplings', 'دمبلنغ بالمرق')),
  good('dumplings', 32, say('蝦餃', '虾饺', 'Shrimp dumplings', 'دمبلنغ بالروبيان')),
  good('dumplings', 28, say('叉燒包', '叉烧包', 'Roast buns', 'خبز بخار محشو')),
  good('dumplings', 24, say('腸粉', '肠粉', 'Rice rolls', 'لفائف الأرز')),
  good('dumplings', 20, say('蛋撻', '蛋挞', 'Egg tarts', 'تارت البيض')),
]
export const drinks = [
  good('bubbleTea', 28, say('珍珠奶茶', '珍珠奶茶', 'Bubble tea', 'شاي الفقاعات')),
  good('icedTea', 22, say('凍檸茶', '冻柠茶', 'Iced lemon tea', 'شاي مثلج بالليمون')),
  good('coffee', 32, say('鮮奶咖啡', '拿铁', 'Latte', 'لاتيه')),
  good('coffee', 26, say('熱朱古力', '热巧克力', 'Hot chocolate', 'شوكولاتة ساخنة')),
]
export const burgers = [
  good('burger', 58, say('招牌漢堡', '招牌汉堡', 'House burger', 'برغرنا المميز')),
  good('burger', 64, say('雙層芝士', '双层芝士', 'Double cheese', 'جبنة مضاعفة')),
  good('burger', 54, say('香脆雞', '香脆鸡', 'Crispy chicken', 'دجاج مقرمش')),
  good('burger', 24, say('薯條', '薯条', 'Fries', 'بطاطس مقلية')),
]
export const sushi = [
  good('sushi', 36, say('三文魚壽司', '三文鱼寿司', 'Salmon', 'سلمون')),
  good('sushi', 42, say('吞拿魚壽司', '金枪鱼寿司', 'Tuna', 'تونة')),
  good('sushi', 38, say('魚子軍艦', '鱼子军舰', 'Salmon roe', 'بيض السلمون')),
  good('sushi', 98, say('廚師拼盤', '厨师拼盘', 'Chef’s plate', 'طبق الشيف')),
]
export const breakfasts = [
  good('breakfast', 42, say('全日早餐', '全天早餐', 'Full breakfast', 'فطور كامل')),
  good('breakfast', 32, say('炒蛋多士', '炒蛋吐司', 'Eggs on toast', 'بيض وخبز محمّص')),
  good('coffee', 28, say('熱咖啡', '热咖啡', 'Hot coffee', 'قهوة ساخنة')),
  good('cupcake', 24, say('鬆餅', '玛芬', 'Muffin', 'مافن')),
]
export const grills = [
  good('rice', 78, say('雜錦燒烤', '什锦烧烤', 'Mixed grill', 'مشاوي مشكلة')),
  good('rice', 62, say('雞肉串', '鸡肉串', 'Chicken skewers', 'شيش طاووق')),
  good('rice', 68, say('羊肉串', '羊肉串', 'Lamb kebab', 'كباب لحم')),
  good('rice', 56, say('香料飯', '香料饭', 'Spiced rice', 'كبسة')),
]
export const sweets = [
  good('dates', 48, say('椰棗禮盒', '椰枣礼盒', 'Date box', 'علبة تمر')),
  good('dates', 36, say('果仁千層酥', '果仁千层酥', 'Baklava', 'بقلاوة')),
  good('dates', 32, say('芝士甜酥', '芝士甜酥', 'Kunafa', 'كنافة')),
  good('dates', 22, say('阿拉伯咖啡', '阿拉伯咖啡', 'Arabic coffee', 'قهوة عربية')),
]
/** One of everything, for layouts with several products. */
export const picks = [
  good('noodles', 52, say('牛肉麵', '牛肉面', 'Beef noodles', 'نودلز باللحم')),
  good('dumplings', 38, say('小籠包', '小笼包', 'Dumplings', 'دمبلنغ')),
  good('icedTea', 22, say('凍檸茶', '冻柠茶', 'Lemon tea', 'شاي بالليمون')),
  good('rice', 55, say('咖喱飯', '咖喱饭', 'Curry rice', 'أرز بالكاري')),
  good('burger', 58, say('漢堡', '汉堡', 'Burger', 'برغر')),
  good('dessert', 28, say('紅豆冰', '红豆冰', 'Sundae', 'مثلجات')),
  good('bubbleTea', 28, say('珍珠奶茶', '珍珠奶茶', 'Bubble tea', 'شاي الفقاعات')),
  good('sushi', 36, say('壽司', '寿司', 'Sushi', 'سوشي')),
  good('cupcake', 34, say('杯子蛋糕', '纸杯蛋糕', 'Cupcake', 'كب كيك')),
]
