import { useI18n } from 'vue-i18n'
import { previousEntry } from '@/core/navigation/previousEntry'
import { isCreationSource } from '@/core/navigation/safeRedirect'
import { useSourceBack } from '@/core/navigation/sourceBack'
import { useCreationWays } from '@/creation/useCreationWays'

const isFromStudio = () => previousEntry()?.split(/[?#]/)[0] === '/ip-studio'

/** The ways out of the chat: the bar's, and the one from an ad that is being made. */
export function useChatWays(storeId: () => number, isUntouched: () => boolean = () => true) {
  const { t } = useI18n()
  const { flow, task, myAds, sourceBack: away } = useCreationWays(storeId)
  const back = useSourceBack({
    // Whoever picked a character and has done nothing with it yet goes on picking.
    source: () => (isFromStudio() && isUntouched() ? null : task),
    historySource: isCreationSource,
    entry: () => ({ label: t('creatorSession.homeEntry'), to: '/' }),
  })
  return { flow, myAds, back, away }
}
