import type { Ad } from '@/core/api/adRecord'

/** Ads of the shop that the service's stand-in begins with. */
export const posters = [
  { title: 'Iced lemon tea', cover: '/media/main/work-103.png', orientation: 'portrait' },
  { title: '紅豆冰，消暑甜品', cover: '/media/main/work-104.png', orientation: 'portrait' },
  { title: 'Beef noodles, lunch', cover: '/media/main/work-101.png', orientation: 'landscape' },
] as const

/** As merchants name them, in whatever language and at whatever length. */
export const displays = [
  'Window left',
  '門口直屏',
  'شاشة المدخل',
  '尖沙咀海港城二樓中庭扶手電梯旁的直向顯示屏 (Harbour City, level 2)',
] as const

/** Message keys. */
export const industries = [
  'u.industryFood',
  'u.industryRetail',
  'u.industryService',
  'u.industryEducation',
  'u.industryBeauty',
  'u.industryOther',
] as const

export const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

const film = '/media/main/work-124.mp4'
/** As a task takes them: pictures, a film, and one with both. */
export const works: readonly Ad[] = [
  ...posters.map(({ title, cover }, index) => ({
    id: index + 1,
    name: title,
    coverUrl: cover,
    assets: [{ id: 1, adId: index + 1, type: 'image', url: cover }],
  })),
  {
    id: 4,
    name: 'Noodles from the wok, all day until the last bowl',
    coverUrl: posters[2].cover,
    assets: [{ id: 1, adId: 4, type: 'video', url: film, duration: 8 }],
  },
]
