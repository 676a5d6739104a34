import { ref, shallowRef } from 'vue'
import type { Device } from '@/core/api/devices'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { readingClock } from '@/core/async/readingClock'
import { ApiError } from '@/core/http/errors'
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
  const detail = shallowRef<KnownTask | null>(null)
  const device = shallowRef<Device | null>(null)
  /** How the last read went. After "failed" an earlier record may still stand; after "gone" none does. */
  const reading = ref<'first' | 'done' | 'gone' | 'failed'>('first')

  const { isOutdated, look, stamp } = readingClock()

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      if (!isId(deviceId) || !isId(scheduleId)) {
        reading.value = 'gone'
        return
      }
      look()
      // The task waits for no display: only a few texts name it.
      getDevice(deviceId, silent).then(
        ({ data }) => {
          if (isCurrent()) device.value = data
        },
        () => {},
      )
      try {
        const { data } = await getDeviceTask(deviceId, scheduleId, silent)
        if (!isCurrent()) return
        detail.value = isKnown(data) ? data : null
        reading.value = detail.value ? 'done' : 'gone'
        stamp()
      } catch (error) {
        if (!isCurrent()) return
        const isGone = error instanceof ApiError && error.code === 404
        if (isGone) detail.value = null
        reading.value = isGone ? 'gone' : 'failed'
      }
    },
    PAUSE,
    () => reading.value !== 'gone',
  )

  return { deviceId, scheduleId, detail, device, reading, isOutdated, refresh }
}

export type TaskRecord = ReturnType<typeof useTaskDetail>
