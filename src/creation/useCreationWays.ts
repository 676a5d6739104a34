import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { loadCreationFlow } from '@/core/navigation/creationFlow'
import { isCreationSource } from '@/core/navigation/safeRedirect'
import { useSourceBack } from '@/core/navigation/sourceBack'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'

/** Where a creation page leads: back to the display's task that asked for an ad, else to where the merchant came from. */
export function useCreationWays(storeId: () => number) {
  const { flow: flowId } = useRoute().query
  const flow = loadCreationFlow(useUserStore().userInfo?.id, flowId)
  const myAds = computed(() => ({
    path: '/profile',
    query: { tab: 'ads', ...(storeId() > 0 && { storeId: storeId() }) },
  }))
  const task = flow && { path: flow.returnTo, query: { flow: flowId } }
  const sourceBack = useSourceBack({
    source: () => task,
    historySource: isCreationSource,
    entry: () => ({ label: t('creatorFlow.myAdsEntry'), to: myAds.value }),
  })
  return { flow, task, myAds, sourceBack }
}
