import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { playableMedia } from '@/playback/works/playableMedia'
import { workName } from '@/playback/works/workFace'
import { insertAssetLabels, type AssetNames } from '../impact/impactTexts'
import type { InsertPlan } from '../impact/plans'
import type { SlotItem } from './slotItem'

/** What a task plays now, an entry for each asset. */
export function assetSlots(plan: InsertPlan, names: AssetNames): SlotItem[] {
  const labels = insertAssetLabels(plan, names)
  return plan.assets.map(({ id, type, url, duration }, index) => ({
    key: id,
    title: labels[index] ?? '',
    thumb: url ?? '',
    video: type === 'video',
    meta: type === 'video' ? t('nt.slotVideo') : t('nt.slotImage', { n: duration || 10 }),
  }))
}

type ByWork = Readonly<Partial<Record<number, number>>>

/** The works that are about to join it. */
export function workSlots(works: readonly Ad[], seconds: ByWork, plays: ByWork): SlotItem[] {
  return works.map((work) => {
    const { images = [], videos = [], cover = '' } = playableMedia(work) ?? {}
    // An emptied field is no number.
    const times = plays[work.id] || 1
    return {
      key: work.id,
      title: workName(work),
      thumb: cover,
      video: videos.length > 0 && !images.length,
      meta: joined(
        images.length > 0 && t('nt.slotImage', { n: seconds[work.id] || 10 }),
        videos.length > 0 && t('nt.slotPlays', { n: times }, times),
      ),
    }
  })
}
