import { ref, shallowRef } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { ApiError, errorCode } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { loadCreationFlow, saveCreationFlow } from '@/core/navigation/creationFlow'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getDevice } from '@/devices/api'
import { assetPlace } from '@/playback/works/positions'
import { readWorks } from '@/playback/works/readWorks'
import { isPlaced, type PlacedDevice } from '../display/useDisplay'
import type { InsertPlan } from '../impact/plans'
import { useSeenTask } from '../insert/useSeenTask'
import { getInsertPlan } from '../publishing'
import type { Problem } from '../submission/useProblem'
import { placeOfQuery, usualPlace, type Place } from './place'

interface MediaTask {
  deviceId: number
  scheduleId: number
  problem: Problem
  /** Takes the work that the merchant made for this task. */
  takeResult: (work: Ad) => void
}

const idsOf = ({ assets }: InsertPlan) => assets.map(({ id }) => id)
const isSameList = (a: readonly number[], b: readonly number[]) =>
  a.length === b.length && a.every((id, index) => id === b[index])

/** The task whose content changes, the display that plays it, and the place that was chosen. */
export function useMediaTask({ deviceId, scheduleId, problem, takeResult }: MediaTask) {
  const { t } = useI18n()
  const router = useRouter()
  // The address that the page was opened with.
  const { query } = useRoute()
  const context = useContextStore()
  const userId = useUserStore().userInfo?.id

  const device = shallowRef<PlacedDevice | null>(null)
  const seen = useSeenTask(problem)
  const { plan, position, isChanged } = seen
  const isReplacing = ref(false)
  const isLoading = ref(false)
  /** The task has ended, or the display is no longer there. */
  const isGone = ref(false)
  /** The new work did not come, and may with the next load. */
  const isResultAwaited = ref(false)
  let isFirst = true
  const begin = latestWins()

  function choose(place: Place): void {
    position.value = place.position
    isReplacing.value = place.isReplacing
  }

  /** False, with a problem to show, unless everything is there. `anew`: without what an earlier visit left. */
  async function load(anew = false): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = true
    problem.clear()
    // Without the stores only a name is missing.
    void context.loadStores(true, { silent: true })
    try {
      if (!isId(deviceId) || !isId(scheduleId)) throw new ApiError('', { code: 404 })
      const [{ data: display }, { data: task }] = await Promise.all([
        getDevice(deviceId, { silent: true }),
        getInsertPlan<InsertPlan & { deviceId: number }>(scheduleId),
      ])
      if (!isCurrent()) return false
      if (!isPlaced(display, deviceId) || task.deviceId !== deviceId) throw new Error('another display')
      device.value = display
      seen.show(task)
      const count = task.assets.length
      choose(isFirst ? placeOfQuery(query, count) : usualPlace(isReplacing.value, count))
      isFirst = false
      if (!anew) await resume(display, task, isCurrent)
    } catch (error) {
      if (!isCurrent()) return false
      isGone.value = errorCode(error) === 404
      problem.note(t(isGone.value ? 'nt.targetGone' : 'creator.readFailed'))
    } finally {
      if (isCurrent()) isLoading.value = false
    }
    return isCurrent() && !problem.text.value
  }

  /** Goes on where the merchant left to make a new work. */
  async function resume(display: PlacedDevice, task: InsertPlan, isCurrent: () => boolean): Promise<void> {
    if (query.flow === undefined) return
    const flow = loadCreationFlow(userId, query.flow)
    if (!flow?.target) {
      isChanged.value = true
      problem.note(t('nt.flowExpired'))
      return
    }
    const { target, resultId } = flow
    const isSame =
      flow.deviceId === deviceId &&
      flow.storeId === display.storeId &&
      target.scheduleId === scheduleId &&
      isSameList(target.assetIds, idsOf(task))
    choose({ position: assetPlace(target.position), isReplacing: target.replace })
    if (!isSame) seen.markChanged()
    if (!resultId) return

    const { works, awaitedIds } = await readWorks([resultId])
    if (!isCurrent()) return
    isResultAwaited.value = awaitedIds.length > 0
    if (works[0]) takeResult(works[0])
    else problem.note(t('creator.readFailed'))
  }

  function switchMode(replace: boolean): void {
    if (!plan.value || replace === isReplacing.value) return
    if (!isChanged.value) problem.clear()
    choose(usualPlace(replace, plan.value.assets.length))
  }

  /** Goes to where a new work is made, which comes back to this place. */
  async function leaveToCreate(route: RouteLocationRaw): Promise<void> {
    if (!device.value || !plan.value || isChanged.value) return
    const flow = saveCreationFlow(userId ?? 0, {
      returnTo: path`/devices/${deviceId}/tasks/${scheduleId}/media`,
      deviceId,
      storeId: device.value.storeId,
      target: {
        scheduleId,
        position: position.value,
        replace: isReplacing.value,
        assetIds: idsOf(plan.value),
      },
    })
    const { path: address, query: itsQuery } = router.resolve(route)
    await router.push({ path: address, query: { ...itsQuery, flow } })
  }

  return {
    ...seen,
    device,
    isReplacing,
    isLoading,
    isGone,
    isResultAwaited,
    markMoved: seen.markChanged,
    load,
    switchMode,
    leaveToCreate,
  }
}
