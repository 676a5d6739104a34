import { useI18n } from 'vue-i18n'
import type { ShareMessage, ShareReceiver } from './flow/state'

/** In a Chinese text a Latin name stands between blanks, and a Chinese one does not. */
const withoutGaps = (text: string) => text.replace(/(\p{sc=Han}) (?=\p{sc=Han})/gu, '$1')

export function useShareWords() {
  const { t } = useI18n()
  const platformLabel = (platform?: ShareReceiver) =>
    platform && platform !== 'system' ? t(`share.platforms.${platform}`) : ''
  const say = ({ key, platform, percent }: ShareMessage) =>
    withoutGaps(t(key, { platform: platformLabel(platform), percent: percent ?? 0 }))
  return { platformLabel, say }
}
