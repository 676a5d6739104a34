import { computed, ref, watch } from 'vue'
import { useGenTasksStore } from '@/core/stores/genTasks'
import { isOutcome, secondsLeft } from './notice'

/** The generations that ended a moment ago, each with the seconds that its notice still stands. */
export function useNotices() {
  const store = useGenTasksStore()
  const now = ref(Date.now())
  const outcomes = computed(() => store.visibleTasks.filter(isOutcome))
  const notices = computed(() =>
    outcomes.value
      .map((task) => ({ task, seconds: secondsLeft(task, now.value) }))
      .filter(({ seconds }) => seconds > 0),
  )

  function tick(): void {
    now.value = Date.now()
    for (const task of outcomes.value) {
      if (secondsLeft(task, now.value) === 0) store.dismiss(task.taskId)
    }
  }

  watch(
    () => outcomes.value.length > 0,
    (isNeeded, _, onCleanup) => {
      if (!isNeeded) return
      const clock = setInterval(tick, 1000)
      onCleanup(() => clearInterval(clock))
      tick()
    },
    { immediate: true },
  )

  return notices
}
