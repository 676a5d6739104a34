import type { Hono } from 'hono'
import type { BackdropItem } from '@/templates/catalog/rows'
import { done, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import { currency } from '../core/checks'
import { readQuery } from '../core/query'
import type { PlaceName } from '../media/artwork/scenery'
import { offer } from './templates'
import { inFourFields, say, type Words } from './words'

const backdrop = (id: number, code: PlaceName, name: Words, description: Words): BackdropItem => ({
  id,
  code,
  imageUrl: `${MEDIA}templates/scenery/${code}.jpg`,
  ...inFourFields('name', name),
  ...inFourFields('description', description),
})

const backdrops: readonly BackdropItem[] = [
  backdrop(
    1,
    'window',
    say('窗邊木檯', '窗边木桌', 'Table by the window', 'طاولة قرب النافذة'),
    say('早晨的柔和陽光', '早晨的柔和阳光', 'Soft morning light', 'ضوء صباحي ناعم'),
  ),
  backdrop(
    2,
    'marble',
    say('雲石檯面', '大理石台面', 'Marble counter', 'سطح رخامي'),
    say(
      '明亮簡潔，適合甜品',
      '明亮简洁，适合甜品',
      'Bright and plain, good for sweets',
      'مشرق وبسيط، يناسب الحلويات',
    ),
  ),
  backdrop(
    3,
    'market',
    say('夜市燈火', '夜市灯火', 'Night market', 'سوق ليلي'),
    say('熱鬧的街頭氣氛', '热闹的街头气氛', 'The street after dark', 'أجواء الشارع مساءً'),
  ),
  backdrop(
    4,
    'garden',
    say('綠蔭花園', '绿荫花园', 'Green garden', 'حديقة خضراء'),
    say('清新自然，適合飲品', '清新自然，适合饮品', 'Fresh, good for drinks', 'منعش، يناسب المشروبات'),
  ),
  backdrop(
    5,
    'lanterns',
    say('紅燈籠', '红灯笼', 'Red lanterns', 'فوانيس حمراء'),
    say('新年和喜慶日子', '新年和喜庆日子', 'For New Year and celebrations', 'للأعياد والمناسبات'),
  ),
  backdrop(
    6,
    'arches',
    say('阿拉伯拱廊', '阿拉伯拱廊', 'Arches', 'أقواس عربية'),
    say('溫暖好客', '温暖好客', 'A warm welcome', 'ضيافة دافئة'),
  ),
]

/** What ads can stand in front of at present. */
export function offeredBackdrops(c: Call): BackdropItem[] {
  const { withdrawnBackdrop } = c.get('world').features
  return backdrops.filter(({ id }) => id !== withdrawnBackdrop)
}

/** Of a brief, in whatever form it names its scene. */
export function refuseWithdrawnBackdrop(c: Call, chosen: unknown): void {
  const { source, id } = (chosen ?? {}) as { source?: string; id?: number }
  const isOffered = offeredBackdrops(c).some((backdrop) => backdrop.id === id)
  if (source === 'library' && !isOffered) refuse(400, 'backdropWithdrawn', { field: 'backdrop' })
}

export function backdropRoutes(api: Hono<ServiceEnv>): void {
  api.get('/template-backdrops', (c) => {
    readQuery(c, offer, { currency })
    return done(c, offeredBackdrops(c))
  })
}
