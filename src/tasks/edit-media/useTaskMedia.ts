import { computed, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import type { replacementRoute } from '@/ads/adPlayback'
import { picturesIn } from '@/ads/canvas/canvasPictures'
import { readCanvasEditorRecord } from '@/ads/canvas/canvasRecord'
import { replacesAllOf } from '@/ads/tasksWithEarlier'
import type { Ad } from '@/core/api/adRecord'
import { comebacks } from '@/core/async/comebacks'
import { useContent } from '../form/useContent'
import { USUAL_RULE } from '../form/useTaskForm'
import { replaceRun, ruleOfRun } from '../impact/replaceRun'
import { useInsertion } from '../insert/useInsertion'
import { useExit } from '../submission/useExit'
import { useProblem } from '../submission/useProblem'
import { useSubmission } from '../submission/useSubmission'
import { placeOfAsset } from './place'
import { useMediaTask } from './useMediaTask'
import { useWork } from './useWork'

/** One work on its way into a task that a display has, or in the place of what plays there. */
export function useTaskMedia() {
  const { params, query } = useRoute()
  const deviceId = Number(params.id)
  const scheduleId = Number(params.scheduleId)

  const problem = useProblem()
  const exit = useExit()
  const target = useMediaTask(deviceId, scheduleId, problem)
  const { device, seen } = target
  /** One work at most. */
  const content = useContent(device)
  const work = useWork(target, content, problem)
  const submission = useSubmission({ deviceId, scheduleId }, exit, content)
  const { works, form } = content
  /** The work that came for the place of its earlier version. */
  const givenId = ref(Number(query.adId))
  const isGiven = ({ id }: Ad) => id === givenId.value
  const isWhole = (newer: Ad) => replacesAllOf(newer, scheduleId, isGiven(newer))
  const replaced = computed(() => {
    const { plan, position, groupOf } = seen
    if (!plan.value || !target.isReplacing.value) return null
    const [newer] = works.value
    return replaceRun(plan.value, position.value, newer && isWhole(newer) ? groupOf : undefined)
  })
  // A newer version plays as the one did whose place it takes.
  watch([works, replaced], ([[newer], run]) => {
    const isNewer = newer && isGiven(newer)
    const rule = isNewer && run && seen.plan.value ? ruleOfRun(seen.plan.value, run) : null
    form.setUsual({
      seconds: rule?.seconds || USUAL_RULE.seconds,
      plays: rule?.plays || USUAL_RULE.plays,
    })
  })
  const insertion = useInsertion({ device, content, target: { ...target, replaced }, problem, submission })

  const isBusy = computed(() => insertion.isChecking.value || submission.busy.isBusy.value)
  const wrong = computed(() => (works.value.length ? form.problem(false) : null))
  const state = {
    isBusy,
    isLoading: computed(() => target.isLoading.value || work.isLoading.value),
    /** What is wrong with the numbers of the work. */
    wrong,
    isReady: computed(
      () =>
        works.value.length > 0 &&
        !wrong.value &&
        seen.position.value >= 0 &&
        !target.isLoading.value &&
        !seen.isChanged.value &&
        !submission.isUnsettled.value,
    ),
    /** The merchant made the work for this task, and must know that it is safe whatever becomes of the task. */
    isWorkWaiting: computed(() => {
      const isStuck = problem.text.value || submission.impact.refusal.value || submission.isUnsettled.value
      return work.isSaved.value && Boolean(isStuck)
    }),
  }

  async function load(): Promise<void> {
    if (!(await target.load())) return
    await work.resume()
    takeGivenPlace()
  }

  function takeGivenPlace(): void {
    const [newer] = works.value
    if (newer && isGiven(newer) && target.isReplacing.value && !isWhole(newer)) takeOwnPlace(newer)
  }

  /** The picked work goes on as if the merchant had come with it. */
  function replaceEarlier({ query: address }: ReturnType<typeof replacementRoute>): void {
    givenId.value = Number(address.adId)
    target.chooseFor(address)
    takeGivenPlace()
  }

  /** One picture of several that was corrected by hand comes where it stood before. */
  function takeOwnPlace(picture: Ad): void {
    const doc = readCanvasEditorRecord(picture)?.doc
    if (!doc) return
    const sources = picturesIn(doc)
    const assets = seen.plan.value?.assets ?? []
    const before = assets.find(({ url }) => url && sources.includes(url))
    target.choose(placeOfAsset(before?.id ?? 0, assets))
  }

  watch(comebacks, () => !device.value && !target.isLoading.value && !target.isGone.value && load())

  /** Begins with the task as it stands now. */
  async function reload(): Promise<void> {
    if (await target.load()) work.remove()
  }

  /** An earlier submission is settled, and may have changed the task. Only "after the last" means the same in both. */
  function startOver(why: string): void {
    const isLast = !target.isReplacing.value && seen.position.value === seen.plan.value?.assets.length
    if (isLast) void target.load()
    problem.note(why)
  }

  return {
    deviceId,
    problem,
    exit,
    target,
    replaced,
    content,
    work,
    submission,
    insertion,
    state,
    load,
    reload,
    replaceEarlier,
    startOver,
  }
}

export type TaskMedia = ReturnType<typeof useTaskMedia>
