import { computed, ref, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Schedule } from '@/playback/schedule/schedule'
import { taskCounts, taskGroups, type TaskFilter, type TaskGroupId, type TaskViewItem } from './taskGroups'
import { useTaskRecords } from './useTaskRecords'

/** One group as it is shown. */
export interface TaskGroupView {
  id: TaskGroupId
  items: readonly TaskViewItem[]
  /** Everything that belongs in it has been read. */
  isSettled: boolean
  isLoading: boolean
  /** What could not be read. */
  failures: readonly { title: string; text: string; retry: () => void }[]
  /** Says that there is more than this. */
  limit: string
}

interface TaskViewOptions {
  deviceId: number
  schedules: () => readonly Schedule[]
  /** The last reading of the schedules failed. */
  failed: () => boolean
  filter: () => TaskFilter
}

/** What a display plays, will play and has played, as far as it has been read. */
export function useTaskView({ deviceId, schedules, failed, filter }: TaskViewOptions) {
  const { t } = useI18n()
  const { history, reviews, loadTaskHistory, loadDeviceReviews } = useTaskRecords(deviceId, schedules)

  const now = ref(Date.now())
  watch(schedules, () => (now.value = Date.now()))
  const groups = computed(() =>
    taskGroups(
      {
        schedules: schedules(),
        activeReviews: reviews.active.list,
        endedTasks: history.list,
        settledReviews: reviews.history.list,
      },
      now.value,
    ),
  )

  const isUpcomingRead = computed(() => reviews.active.state === 'ready')
  const isHistoryRead = computed(() => history.state === 'ready' && reviews.history.state === 'ready')
  const counts = computed(() =>
    taskCounts(groups.value, {
      running: !failed(),
      upcoming: !failed() && isUpcomingRead.value,
      history: isHistoryRead.value,
    }),
  )

  const reviewsFailed = () => ({
    title: t('pr.listFailed'),
    text: t('pr.listFailedDesc'),
    retry: loadDeviceReviews,
  })
  const historyFailed = () => ({
    title: t('td.historyFailed'),
    text: t('td.historyFailedDesc'),
    retry: loadTaskHistory,
  })

  function viewOf(id: TaskGroupId): TaskGroupView {
    const items = groups.value[id]
    const view = { id, items, isSettled: true, isLoading: false, failures: [], limit: '' }
    if (id === 'running') return view
    const scope = id === 'upcoming' ? reviews.active : reviews.history
    const isLoading = !items.length && scope.state === 'loading'
    const failures = scope.state === 'failed' ? [reviewsFailed()] : []
    if (id === 'upcoming') return { ...view, isSettled: isUpcomingRead.value, isLoading, failures }
    const isCut = history.state === 'ready' && (history.truncated || reviews.history.truncated)
    return {
      ...view,
      isSettled: isHistoryRead.value,
      isLoading: isLoading || history.state === 'loading',
      failures: history.state === 'failed' ? [historyFailed(), ...failures] : failures,
      limit: isCut ? t('td.historyLimit', { n: history.limit, days: history.days }) : '',
    }
  }

  /** Among all, nothing ahead needs no words. */
  const shownGroups = computed(() =>
    (['running', 'upcoming', 'history'] as const)
      .filter((id) => filter() === 'all' || filter() === id)
      .map(viewOf)
      .filter(
        ({ id, items, failures }) =>
          id !== 'upcoming' || filter() === id || items.length > 0 || failures.length > 0,
      ),
  )

  /** Nothing more will lengthen the list by itself. */
  const isRead = computed(() =>
    [history, reviews.active, reviews.history].every(({ state }) => state !== 'loading'),
  )

  function reload(): void {
    void loadTaskHistory()
    void loadDeviceReviews()
  }

  return { groups, counts, shownGroups, isRead, reload }
}
