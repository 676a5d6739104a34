import { reactive, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { listDeviceTaskHistory } from '@/playback/api'
import { listPublishReviews, type PublishReviewList } from '@/playback/reviews/publishReview'
import type { Schedule } from '@/playback/schedule/schedule'

const HISTORY_AGE = 60_000
const REVIEWS_AGE = 30_000

/** What was read before stays, whatever becomes of the next reading. */
type Reading = 'loading' | 'ready' | 'failed'

interface ReviewScope extends PublishReviewList {
  state: Reading
}

/** A service without reviews has none. */
async function fetchReviewScope(deviceId: number, scope: 'active' | 'history'): Promise<PublishReviewList> {
  try {
    return (await listPublishReviews({ deviceId, scope })).data
  } catch (error) {
    if (errorCode(error) === 404) return { list: [], truncated: false }
    throw error
  }
}

/** What ended and what is held for review. It changes rarely: it is read again with new tasks, else now and then. */
export function useTaskRecords(deviceId: number, schedules: () => readonly Schedule[]) {
  const beginHistory = latestWins()
  const beginReviews = latestWins()
  const history = reactive({
    state: 'loading' as Reading,
    list: [] as readonly Schedule[],
    truncated: false,
    days: 90,
    limit: 50,
  })
  const emptyScope = (): ReviewScope => ({ state: 'loading', list: [], truncated: false })
  const reviews = reactive({ active: emptyScope(), history: emptyScope() })

  let knownIds = ''
  let historyReadAt = 0
  let reviewsReadAt = 0

  async function loadTaskHistory(): Promise<void> {
    const isCurrent = beginHistory()
    if (!history.list.length) history.state = 'loading'
    try {
      const { data } = await listDeviceTaskHistory(deviceId, { silent: true })
      if (!isCurrent()) return
      Object.assign(history, { state: 'ready', ...data })
      historyReadAt = Date.now()
    } catch {
      if (isCurrent() && !history.list.length) history.state = 'failed'
    }
  }

  async function loadDeviceReviews(): Promise<void> {
    const isCurrent = beginReviews()
    const scopes = ['active', 'history'] as const
    for (const scope of scopes) if (reviews[scope].state === 'failed') reviews[scope].state = 'loading'
    const answers = await Promise.allSettled(scopes.map((scope) => fetchReviewScope(deviceId, scope)))
    if (!isCurrent()) return
    scopes.forEach((scope, index) => {
      const answer = answers[index]
      if (answer?.status === 'fulfilled') reviews[scope] = { state: 'ready', ...answer.value }
      else if (!reviews[scope].list.length) reviews[scope].state = 'failed'
    })
    reviewsReadAt = Date.now()
  }

  watch(
    schedules,
    (tasks) => {
      const ids = tasks.map(({ id }) => id).join()
      const hasNewTasks = ids !== knownIds
      knownIds = ids
      const now = Date.now()
      if (hasNewTasks || now - historyReadAt > HISTORY_AGE) void loadTaskHistory()
      if (hasNewTasks || now - reviewsReadAt > REVIEWS_AGE) void loadDeviceReviews()
    },
    { immediate: true },
  )

  watch(comebacks, () => {
    if (reviews.active.state === 'failed' || reviews.history.state === 'failed') void loadDeviceReviews()
  })

  return { history, reviews, loadTaskHistory, loadDeviceReviews }
}
