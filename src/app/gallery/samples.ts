/** Ads of the shop that the service's stand-in begins with. */
export const posters = [
  { title: 'Iced lemon tea', cover: '/media/main/work-103.png', orientation: 'portrait' },
  { title: '紅豆冰，消暑甜品', cover: '/media/main/work-104.png', orientation: 'portrait' },
  { title: 'Beef noodles, lunch', cover: '/media/main/work-101.png', orientation: 'landscape' },
] as const

export const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))
