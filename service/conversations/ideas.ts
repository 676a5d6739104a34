import type { LocaleCode } from '@/core/messages/catalog'

type Ideas = Readonly<Record<LocaleCode, readonly string[]>>

export const themeIdeas: Ideas = {
  'zh-HK': ['午市二人套餐', '招牌湯麵', '雨天暖胃優惠'],
  'zh-CN': ['午市双人套餐', '招牌汤面', '雨天暖胃优惠'],
  'en-US': ['Lunch set for two', 'Our signature noodle soup', 'A warm bowl on rainy days'],
  ar: ['وجبة غداء لشخصين', 'شوربة النودلز المميزة', 'طبق دافئ في الأيام الماطرة'],
}

export const styleIdeas: Ideas = {
  'zh-HK': ['街市小店的手寫感', '熱氣騰騰的特寫'],
  'zh-CN': ['市井小店的手写感', '热气腾腾的特写'],
  'en-US': ['Handwritten, like a market stall', 'Close-up with rising steam'],
  ar: ['خط يدوي كأكشاك السوق', 'لقطة قريبة مع بخار متصاعد'],
}
