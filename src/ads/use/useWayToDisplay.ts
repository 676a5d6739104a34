import { nextTick, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { path } from '@/core/http/path'
import { loadCreationFlow } from '@/core/navigation/creationFlow'
import { returnTo } from '@/core/navigation/returnTo'
import { useUserStore } from '@/core/stores/user'
import { readAd } from '../readAd'
import type { WorkToUse } from './displays'
import { useKeptChoice, type UseIntent } from './keptChoice'
import { returnToTask } from './returnToTask'
import { useDisplayChoice } from './useDisplayChoice'
import { useEarlierTasks } from './useEarlierTasks'

interface Way {
  adId: () => number
  work: () => WorkToUse
  /** The merchant is on it. */
  show: Ref<boolean>
  intent: Ref<UseIntent>
}

/** Where a merchant stands between a saved work and the display that is to play it. */
export function useWayToDisplay({ adId, work, show, intent }: Way) {
  const { t } = useI18n()
  const route = useRoute()
  const router = useRouter()
  const user = useUserStore()
  const choice = useDisplayChoice(work)
  const { deviceId, filter } = choice
  const keptChoice = useKeptChoice(() => show.value)
  const nextOpening = latestWins()
  /** As the service has it now. Nothing waits for it: the page of the new task looks, too. */
  const saved = shallowRef<readonly Ad[]>([])
  const earlier = useEarlierTasks(saved, deviceId)

  /** A task waits for the work. Once it has one, what was made for it is a work like any other. */
  const hasFlow = () => loadCreationFlow(user.userInfo?.id, route.query.flow) !== null
  /** On the way back to the task there is nothing to choose, and nothing to see unless that fails. */
  const phase = ref<'returning' | 'unreachable' | 'choosing' | 'leaving' | 'managing'>('choosing')
  const error = ref('')

  async function open(): Promise<void> {
    const isCurrent = nextOpening()
    error.value = ''
    if (hasFlow()) {
      phase.value = 'returning'
      const flow = { userId: user.userInfo?.id, flowId: route.query.flow, adId: adId(), isCurrent }
      const outcome = await returnToTask(flow)
      if (!isCurrent()) return
      if (outcome === 'unreachable') {
        phase.value = outcome
        return
      }
      if (outcome === 'expired') error.value = t('creator.flowExpired')
      else if (outcome.path) return leave('leaving', outcome.path, (task) => returnTo(router, task))
    }
    phase.value = 'choosing'
    saved.value = []
    readAd(adId(), { silent: true }).then(
      (ad) => isCurrent() && (saved.value = [ad]),
      () => {},
    )

    const kept = hasFlow() ? null : keptChoice.begin(adId())
    choice.storeId.value = kept?.storeId ?? 0
    filter.value = kept?.filter ?? 'all'
    deviceId.value = kept?.deviceId ?? 0
    keep()
    await choice.load()
  }

  function close(): void {
    nextOpening()
    choice.stopLoading()
    if (phase.value !== 'managing') keptChoice.forget()
  }

  function keep(): void {
    if (!show.value || !adId() || hasFlow()) return
    keptChoice.write({
      adId: adId(),
      storeId: choice.storeId.value,
      deviceId: deviceId.value,
      filter: filter.value,
      intent: intent.value,
    })
  }

  /** Coming back from the management of displays goes on with the choice that was left for it. */
  function resume(): void {
    const kept = show.value || hasFlow() ? null : keptChoice.read(adId())
    if (!kept) return
    intent.value = kept.intent
    show.value = true
  }

  onMounted(() => (show.value ? void open() : resume()))
  watch(show, (isShown) => (isShown ? void open() : close()))
  watch([choice.storeId, deviceId, filter, intent], keep)
  watch(adId, resume)
  watch(
    () => user.userInfo?.id,
    () => (show.value = false),
  )

  /** A page asks its open sheets before it is left, so this one is gone by then. */
  async function leave(
    how: 'leaving' | 'managing',
    to: RouteLocationRaw,
    go: (to: RouteLocationRaw) => Promise<unknown> = router.push,
  ): Promise<void> {
    if (phase.value === 'leaving' || phase.value === 'managing') return
    phase.value = how
    show.value = false
    await nextTick()
    await go(to)
  }

  const leaveForTask = (to: RouteLocationRaw) => leave('leaving', to)

  const leaveForNewTask = () =>
    leaveForTask({
      path: path`/devices/${deviceId.value}/new-task`,
      query: { adId: adId(), intent: intent.value },
    })

  function leaveForManagement(): void {
    const store = choice.storeId.value
    void leave('managing', store ? path`/stores/${store}/manage` : '/devices')
  }

  return { phase, error, choice, earlier, open, leaveForTask, leaveForNewTask, leaveForManagement }
}
