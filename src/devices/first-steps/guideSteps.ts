/*
 * Holds the steps of a guide in array order, as message keys rather than text; only the binding
 * step carries a second wording, under textWithBluetooth.
 */
import type { IconName } from '@/ui/icons'

interface GuideStep {
  icon: IconName
  title: string
  text: string
  textWithBluetooth?: string
}

export const DEVICE_GUIDE_STEPS: readonly GuideStep[] = [
  { icon: 'store-front', title: 'dev.guideStore', text: 'dev.guideStoreDesc' },
  {
    icon: 'chain-step',
    title: 'dev.guideBind',
    text: 'dev.guideBindDesc',
    textWithBluetooth: 'dev.guideBindDescBle',
  },
  { icon: 'play-step', title: 'dev.guidePlay', text: 'dev.guidePlayDesc' },
]
