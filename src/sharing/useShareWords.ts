import { useI18n } from 'vue-i18n'
import type { ShareMessage, ShareReceiver } from './flow/state'

export function useShareWords() {
  const { t } = useI18n()
  const platformLabel = (platform?: ShareReceiver) =>
    platform && platform !== 'system' ? t(`share.platforms.${platform}`) : ''
  const say = ({ key, platform, percent }: ShareMessage) =>
    t(key, { platform: platformLabel(platform), percent: percent ?? 0 })
  return { platformLabel, say }
}
