/*
 * Holds the state of one display's app update and runs the two changes to it. Readings come from
 * `useDisplayCare`, which goes on reading while `isUpdateActive` holds. `submit` and `withdraw`
 * both go through `act`, which sets the busy flag and the error code and hands the answer to the
 * record that the readings fill. Each gives `sendOrFind` a sender and a `find` that reads the
 * state anew and yields it only if it shows the wanted result, otherwise null.
 */
import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { latestWins } from '@/core/async/latestWins'
import { sendOrFind } from '@/core/async/applyChange'
import { formatPaddedMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { maintenanceErrorCode } from '../refusals'
import { useDisplayCare } from '../useDisplayCare'
import { cancelDeviceAppUpdate, createDeviceAppUpdate, getDeviceAppUpdate } from './api'
import { isCancelledOnDevice, isUpdateActive, type DeviceUpdateState } from './deviceUpdate'
import { updateErrorText } from './updateWords'
import { useUpdateTime, validScheduledAt } from './updateTime'

type Answer = { data: DeviceUpdateState }

/** The app of one display: what the service knows of it, and asking for an update or taking that back. */
export function useDeviceUpdate(id: number) {
  const care = useDisplayCare(id, () => getDeviceAppUpdate(id), isUpdateActive)
  const { record: state } = care
  const time = useUpdateTime(id, care.device)
  const begin = latestWins()
  const isBusy = ref(false)
  const errorCode = ref('')

  // What arrived after all is no longer unknown.
  watch(
    () => state.value?.request?.id,
    () => {
      // Other codes, such as `invalid_schedule`, stay when a different request id shows up.
      if (errorCode.value === 'network') errorCode.value = ''
    },
  )

  // Gives true only when the answer came and no newer call has begun since, so callers show their
  // toast on true alone.
  async function act(send: () => Promise<Answer>): Promise<boolean> {
    const isCurrent = begin()
    isBusy.value = true
    errorCode.value = ''
    try {
      const { data } = await send()
      if (isCurrent()) care.take(data)
      return isCurrent()
    } catch (failure) {
      if (!isCurrent()) return false
      errorCode.value = maintenanceErrorCode(failure)
      void care.refresh()
      return false
    } finally {
      isBusy.value = false
    }
  }

  /** The chosen time as the service takes it; null when it cannot be planned for. */
  function chosenTime(): string | undefined | null {
    // Undefined stands for "at once" and must stay apart from null, since `submit` stops on null.
    if (time.when.value === 'now') return undefined
    const scheduledAt = validScheduledAt(time.at.value)
    errorCode.value = scheduledAt ? '' : 'invalid_schedule'
    return scheduledAt
  }

  async function submit(): Promise<void> {
    const releaseId = state.value?.latest?.releaseId
    const scheduledAt = chosenTime()
    if (isBusy.value || !releaseId || scheduledAt === null) return
    // Times are compared as instants because one moment can be written in two ways: 10:00Z and
    // 12:00+02:00 parse to the same number.
    const isAsked = ({ data: { request } }: Answer) =>
      scheduledAt
        ? Date.parse(request?.scheduledAt ?? '') === Date.parse(scheduledAt)
        : isUpdateActive({ request })
    const find = () => getDeviceAppUpdate(id).then((answer) => (isAsked(answer) ? answer : null))
    if (!(await act(() => sendOrFind(() => createDeviceAppUpdate(id, releaseId, scheduledAt), find)))) return
    time.reset()
    showToast(
      scheduledAt ? t('upd.scheduledToast', { time: formatPaddedMoment(scheduledAt) }) : t('upd.requested'),
    )
  }

  async function withdraw(): Promise<void> {
    // Kept before sending, as `act` replaces the record while `isGone` still has to compare with
    // the old one.
    const before = state.value
    const requestId = before?.request?.id
    if (isBusy.value || !requestId) return
    /** A request that has ended by itself leaves a result; one that was taken back may leave one, too. */
    const isGone = ({ data }: Answer) => {
      const isTakenBack = data.lastResult?.phase === 'cancelled' && !isCancelledOnDevice(data)
      const isSameResult = data.lastResult?.finishedAt === before?.lastResult?.finishedAt
      // Once the request is gone, an unchanged last result means it was withdrawn. A new
      // `finishedAt` with a phase other than `cancelled` means it ended by itself, so `find` gives
      // null.
      return data.request?.id !== requestId && (isTakenBack || isSameResult)
    }
    const find = () => getDeviceAppUpdate(id).then((answer) => (isGone(answer) ? answer : null))
    if (await act(() => sendOrFind(() => cancelDeviceAppUpdate(id, requestId), find)))
      showToast(t('upd.withdrawn'))
  }

  return {
    care,
    time,
    isBusy,
    errorCode,
    error: computed(() => errorCode.value && updateErrorText(errorCode.value)),
    chosenTime,
    submit,
    withdraw,
  }
}

export type DeviceUpdate = ReturnType<typeof useDeviceUpdate>
