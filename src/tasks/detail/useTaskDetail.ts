import { watch } from 'vue'
import { readingClock } from '@/core/async/readingClock'
import { useRecord } from '@/core/async/useRecord'
import { isRecordMissing } from '@/core/http/errors'
import { isId } from '@/core/records'
import { getDevice } from '@/devices/api'
import type { Schedule } from '@/playback/schedule/schedule'
import { getDeviceTask, type TaskDetail } from '@/playback/schedule/taskDetail'

const PAUSE = 15_000
const silent = { silent: true }

/** The record of a task that is still there. */
export type KnownTask = TaskDetail & { task: Schedule }

const isKnown = (detail: TaskDetail): detail is KnownTask => Boolean(detail.task)

/** One task of one display, kept fresh while somebody looks at it. */
export function useTaskDetail(deviceId: number, scheduleId: number) {
  const { isOutdated, look, stamp } = readingClock()
  const {
    record: detail,
    state,
    isLoading,
    refresh,
  } = useRecord({
    id: () => (isId(deviceId) ? scheduleId : 0),
    request: async () => {
      look()
      const { data } = await getDeviceTask(deviceId, scheduleId, silent)
      return { data: isKnown(data) ? data : null }
    },
    isMissing: isRecordMissing,
    pause: PAUSE,
  })
  watch(detail, stamp)

  // The task waits for no display: only a few texts name it.
  const { record: device } = useRecord({
    id: () => deviceId,
    request: () => getDevice(deviceId, silent),
    pause: PAUSE,
    isOpen: () => state.value !== 'missing',
  })

  return { deviceId, scheduleId, detail, device, state, isLoading, isOutdated, refresh }
}

export type TaskRecord = ReturnType<typeof useTaskDetail>
