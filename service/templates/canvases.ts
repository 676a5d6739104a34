import { breakfasts, noodles } from './goods'
import type { Template } from './records'
import { say } from './words'

/** Edited by hand on the canvas. */
export const canvases: readonly (Template & { number: number; productSlots: number })[] = [
  {
    number: 1,
    id: 'price-board',
    name: say('價目牌', '价目牌', 'Price board', 'لوحة الأسعار'),
    description: say(
      '改好價錢就能播放，價目永遠最新。',
      '改好价格就能播放，价目永远最新。',
      'Change a price and play it: the board is never out of date.',
      'غيّر السعر واعرضه، فتبقى اللوحة محدّثة دائمًا.',
    ),
    scenes: ['menu'],
    shapes: ['vertical'],
    productSlots: 0,
    sample: {
      look: 'sun',
      headline: say('麵食', '面食', 'Noodles', 'نودلز'),
      line: say('每朝手打', '每日手打', 'Handmade every morning', 'تُصنع كل صباح'),
      goods: noodles,
    },
  },
  {
    number: 2,
    id: 'new-scent',
    name: say('新品櫥窗', '新品橱窗', 'In the window', 'في الواجهة'),
    description: say(
      '一件新品放在中央，換上你的圖片即可。',
      '一件新品放在中央，换上你的图片即可。',
      'One new product in the middle; put your own photo there.',
      'منتج جديد في الوسط، ضع صورتك مكانه.',
    ),
    scenes: ['new', 'brand'],
    shapes: ['vertical'],
    productSlots: 1,
    sample: {
      look: 'formal',
      picture: 'perfume',
      headline: say('新香氣', '新香氛', 'A new scent', 'عطر جديد'),
      line: say('歡迎試用', '欢迎试用', 'Come in and try it', 'تفضّل وجرّبه'),
      price: 320,
    },
  },
  {
    number: 3,
    id: 'hours',
    name: say('營業時間', '营业时间', 'Opening hours', 'ساعات العمل'),
    description: say(
      '節日改時間，幾秒就更新。',
      '节日改时间，几秒就更新。',
      'New hours for a holiday take seconds.',
      'تعديل الساعات في العطل يستغرق ثواني.',
    ),
    scenes: ['brand'],
    shapes: ['horizontal'],
    productSlots: 0,
    sample: {
      look: 'sky',
      picture: 'clock',
      headline: say('營業至九時', '营业到九点', 'Open till 9', 'مفتوح حتى 9'),
      line: say('星期日照常營業', '周日照常营业', 'Sundays too', 'والأحد أيضًا'),
    },
  },
  {
    number: 4,
    id: 'breakfast-board',
    name: say('早餐餐牌', '早餐菜单', 'Morning menu', 'قائمة الصباح'),
    description: say(
      '四款早餐一目了然，換上你的商品圖片即可。',
      '四款早餐一目了然，换上您的商品图片即可。',
      'Four breakfasts at a glance; put your own photos there.',
      'أربعة أصناف فطور بنظرة واحدة، ضع صور منتجاتك مكانها.',
    ),
    scenes: ['menu'],
    shapes: ['vertical'],
    productSlots: 4,
    sample: {
      look: 'illustration',
      headline: say('早餐', '早餐', 'Breakfast', 'الفطور'),
      line: say('供應至上午十一時', '供应至上午十一点', 'Until 11 am', 'حتى الحادية عشرة صباحًا'),
      goods: breakfasts,
    },
  },
  {
    number: 5,
    id: 'second-bowl',
    name: say('第二碗半價', '第二碗半价', 'Second bowl', 'الطبق الثاني'),
    description: say(
      '買多一份更抵，適合平日午市。',
      '多买一份更划算，适合平日午市。',
      'Buy one more for less, for quiet weekdays.',
      'اشترِ طبقًا آخر بسعر أقل في أيام الأسبوع الهادئة.',
    ),
    scenes: ['sale'],
    shapes: ['vertical'],
    productSlots: 1,
    sample: {
      look: 'guochao',
      picture: 'noodles',
      headline: say('第二碗半價', '第二碗半价', 'Second bowl half price', 'الطبق الثاني بنصف السعر'),
      line: say('星期一至四', '周一至周四', 'Monday to Thursday', 'من الاثنين إلى الخميس'),
      price: 26,
    },
  },
]
