import type { Ad } from '@/core/api/adRecord'
import type { Device } from '@/core/api/devices'
import { ratioOrientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { deviceOrientation } from '@/devices/deviceScreen'
import type { MissingWork } from '@/playback/works/readWorks'
import { workName } from '@/playback/works/workFace'

/** The service publishes a copy of such a work, which belongs to the display's store. */
export function isFromOtherStore({ storeId }: Ad, device: Device): boolean {
  return Boolean(storeId) && storeId !== device.storeId
}

/** What a work looks like that lies another way than the display hangs; empty when they agree. */
export function fitHint({ aspectRatio }: Ad, device: Device): string {
  const display = deviceOrientation(device)
  const work = ratioOrientation(aspectRatio)
  if (!work || !display || work === display) return ''
  return t(work === 'portrait' ? 'nt.fitPortrait' : 'nt.fitLandscape')
}

/** Why a work that was to be played is not there. */
export function missingWorkText({ reason, name }: MissingWork): string {
  switch (reason) {
    case 'making':
      return t('nt.workMaking', { name: workName({ name }) })
    case 'failed':
      return t('nt.workFailed', { name: workName({ name }) })
    case 'gone':
      return t('nt.workGone')
    case 'unread':
      return t('creator.readFailed')
  }
}
