import { isId } from '@/core/records'

export type ShareMediaKind = 'image' | 'video'

/** One medium of a saved ad. */
export interface SharedMedium {
  kind: 'asset'
  adId: number
  mediaKind: ShareMediaKind
  /** As the ad shows it: the service knows the medium by this address. */
  mediaUrl: string
  title: string
}

export interface SharedTemplate {
  kind: 'template'
  templateKey: string
  orientation: 'vertical' | 'horizontal'
  title: string
}

/** What a share button hands to the share sheet. */
export type ShareTarget = SharedMedium | SharedTemplate

/** The medium of a work that the service can know. */
export function sharedWork(target: ShareTarget | null): SharedMedium | null {
  return target?.kind === 'asset' && isId(target.adId) ? target : null
}

/** Two targets with the same identity are the same share. */
export function targetIdentity(target: ShareTarget): string {
  const fields =
    target.kind === 'template'
      ? [target.kind, target.templateKey, target.orientation, target.title]
      : [target.kind, target.adId, target.mediaKind, target.mediaUrl, target.title]
  return fields.join('\n')
}
