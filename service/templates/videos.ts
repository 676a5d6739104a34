import type { Medium } from '../media/records'
import type { Template } from './records'
import { say } from './words'

const both = ['vertical', 'horizontal'] as const

export interface VideoTemplate extends Template {
  number: number
  seconds: number
  film?: Extract<Medium, { kind: 'film' }>['picture']
}

export const videos: readonly VideoTemplate[] = [
  {
    number: 1,
    id: 'steam',
    name: say('麵碗轉轉', '面碗转转', 'The turning bowl', 'الطبق الدوّار'),
    description: say(
      '一碗熱麵慢慢轉，途人也會停下來。',
      '一碗热面慢慢转，路人也会停下来。',
      'A bowl of noodles turns slowly in the light until people stop.',
      'طبق نودلز يدور ببطء في الضوء حتى يتوقف المارّة.',
    ),
    scenes: ['new', 'menu'],
    shapes: both,
    seconds: 5,
    film: 'noodles',
    sample: {
      look: 'ember',
      picture: 'noodles',
      headline: say('午市麵餐', '午市面餐', 'Lunch noodles', 'نودلز الغداء'),
      line: say('送凍飲', '送冷饮', 'With a free cold drink', 'مع مشروب بارد مجانًا'),
      price: 52,
    },
  },
  {
    number: 2,
    id: 'ice',
    name: say('冰涼一刻', '冰凉一刻', 'Ice and light', 'ثلج وضوء'),
    description: say(
      '冰塊和氣泡，炎夏最管用。',
      '冰块和气泡，炎夏最管用。',
      'Ice and rising bubbles for a hot afternoon.',
      'ثلج وفقاعات صاعدة لظهيرة حارة.',
    ),
    scenes: ['new', 'sale'],
    shapes: both,
    seconds: 5,
    film: 'icedTea',
    sample: {
      look: 'mint',
      picture: 'icedTea',
      headline: say('凍檸茶', '冻柠茶', 'Iced lemon tea', 'شاي مثلج بالليمون'),
      line: say('即叫即製', '现点现做', 'Made while you wait', 'يُحضَّر أمامك'),
      price: 22,
    },
  },
  {
    number: 3,
    id: 'open',
    name: say('開門迎客', '开门迎客', 'Doors open', 'أبوابنا مفتوحة'),
    description: say(
      '新店開張、延長營業，都可以用它宣布。',
      '新店开业、延长营业，都可以用它宣布。',
      'Tells the street that you have opened, or stay open longer.',
      'يخبر الشارع أنك افتتحت متجرك أو مددت ساعات العمل.',
    ),
    scenes: ['brand', 'new'],
    shapes: ['horizontal'],
    seconds: 5,
    film: 'shop',
    sample: {
      look: 'sky',
      picture: 'shop',
      headline: say('新店開張', '新店开业', 'Now open', 'افتتحنا الآن'),
      line: say('首週全單九折', '首周全单九折', '10% off all week', 'خصم 10% طوال الأسبوع'),
    },
  },
  {
    number: 4,
    id: 'unwrap',
    name: say('拆開驚喜', '拆开惊喜', 'Unwrapped', 'مفاجأة ملفوفة'),
    description: say(
      '禮盒在光線中轉動，適合節日推廣。',
      '礼盒在光线中转动，适合节日推广。',
      'A gift turns in the light, for any holiday.',
      'هدية تدور في الضوء لكل المناسبات.',
    ),
    scenes: ['festival'],
    shapes: both,
    seconds: 5,
    film: 'gift',
    sample: {
      look: 'majlis',
      picture: 'gift',
      headline: say('送禮佳選', '送礼佳选', 'Ready to give', 'جاهزة للإهداء'),
      line: say('免費包裝', '免费包装', 'Wrapped for free', 'تغليف مجاني'),
      price: 128,
    },
  },
  {
    number: 5,
    id: 'oven',
    name: say('新鮮出爐', '新鲜出炉', 'Out of the oven', 'من الفرن'),
    description: say('', '', '', ''),
    scenes: ['new'],
    shapes: ['vertical'],
    seconds: 8,
    sample: {
      look: 'rose',
      picture: 'cupcake',
      headline: say('新鮮出爐', '新鲜出炉', 'Just baked', 'خُبزت للتو'),
      line: say('下午三時', '下午三点', 'Every day at three', 'كل يوم في الثالثة'),
      price: 34,
    },
  },
]
