import { ref, shallowRef } from 'vue'
import { useRoute, type LocationQuery } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { ApiError, errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { getDevice } from '@/devices/api'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { assetPlace } from '@/playback/works/positions'
import { isPlaced, type PlacedDevice } from '../display/useDisplay'
import { replaceRun } from '../impact/replaceRun'
import { useSeenTask } from '../insert/useSeenTask'
import { getInsertPlan } from '../publishing'
import type { Problem } from '../submission/useProblem'
import { placeOfAsset, placeOfQuery, usualPlace, type Place } from './place'

/** The task whose content changes, the display that plays it, and the place that was chosen. */
export function useMediaTask(deviceId: number, scheduleId: number, problem: Problem) {
  // The address that the page was opened with.
  const { query } = useRoute()
  const context = useContextStore()

  const device = shallowRef<PlacedDevice | null>(null)
  const seen = useSeenTask(problem)
  const isReplacing = ref(false)
  const isLoading = ref(false)
  /** The task has ended, or the display is no longer there. */
  const isGone = ref(false)
  let isFirst = true
  const begin = latestWins()

  function choose(place: Place): void {
    seen.position.value = place.position
    isReplacing.value = place.isReplacing
  }

  /** True once everything is there. */
  async function load(): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = true
    problem.clear()
    // Without the stores only a name is missing.
    void context.loadStores(true, { silent: true })
    try {
      if (!isId(deviceId) || !isId(scheduleId)) throw new ApiError('', { code: 404 })
      const [{ data: display }, { data: task }, { data: detail }] = await Promise.all([
        getDevice(deviceId, { silent: true }),
        getInsertPlan(scheduleId),
        getDeviceTask(deviceId, scheduleId, { silent: true }),
      ])
      if (!isCurrent()) return false
      if (!isPlaced(display, deviceId) || task.deviceId !== deviceId) throw new Error('another display')
      device.value = display
      const chosen = seen.plan.value?.assets[seen.position.value]
      seen.show(task, detail.items)
      if (isFirst) chooseFor(query)
      else if (isReplacing.value) choose(placeOfAsset(chosen?.id ?? 0, task.assets))
      else choose(usualPlace(false, task.assets.length))
      isFirst = false
      return true
    } catch (error) {
      if (!isCurrent()) return false
      if (errorCode(error) === 404) markGone()
      else problem.note(t('creator.readFailed'))
      return false
    } finally {
      if (isCurrent()) isLoading.value = false
    }
  }

  /** Where the work goes that an address brings here. */
  function chooseFor(address: LocationQuery): void {
    const task = seen.plan.value
    if (!task) return
    const { length } = replaceRun(task, assetPlace(0), seen.groupOf)
    choose(placeOfQuery(address, task.assets, length === task.assets.length))
  }

  function markGone(): void {
    isGone.value = true
  }

  function switchMode(replace: boolean): void {
    if (!seen.plan.value || replace === isReplacing.value) return
    if (!seen.isChanged.value) problem.clear()
    choose(usualPlace(replace, seen.plan.value.assets.length))
  }

  return {
    device,
    seen,
    isReplacing,
    isLoading,
    isGone,
    load,
    choose,
    chooseFor,
    switchMode,
    markGone,
    markMoved: seen.markChanged,
  }
}

export type MediaTask = ReturnType<typeof useMediaTask>
