import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import type { DeliveryBadge } from '@/playback/delivery/deliveryTexts'

type Badge = readonly [text: string, tone: DeliveryBadge['tone']]

const STATUSES = new Map<string | undefined, Badge>([
  ['draft', ['adDetail.statusDraft', 'warning']],
  ['reviewing', ['adDetail.statusReviewing', 'warning']],
  ['approved', ['adDetail.statusApproved', 'warning']],
  ['published', ['adDetail.statusPublished', 'success']],
  ['expired', ['adDetail.statusExpired', 'neutral']],
  ['offline', ['adDetail.statusOffline', 'neutral']],
])

/** How far a work has come on its way to the displays, for works that do not say what they play. */
export function adStatusBadge({ status }: Pick<Ad, 'status'>): DeliveryBadge {
  const [text, tone] = STATUSES.get(status) ?? ['me.unknownStatus', 'neutral']
  return { label: t(text), tone }
}
