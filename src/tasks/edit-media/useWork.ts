import { nextTick, onScopeDispose, ref } from 'vue'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { loadCreationFlow, saveCreationFlow } from '@/core/navigation/creationFlow'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { isId } from '@/core/records'
import { workStorage } from '@/core/storage/workStorage'
import { useUserStore } from '@/core/stores/user'
import { assetPlace } from '@/playback/works/positions'
import { isAwaited, readWorks } from '@/playback/works/readWorks'
import { missingWorkText } from '../display/workNotes'
import type { Content } from '../form/useContent'
import type { InsertPlan } from '../impact/plans'
import type { Problem } from '../submission/useProblem'
import { placeOfAsset } from './place'
import type { MediaTask } from './useMediaTask'

const idsOf = ({ assets }: InsertPlan) => assets.map(({ id }) => id)
const isSameList = (a: readonly number[], b: readonly number[]) =>
  a.length === b.length && a.every((id, index) => id === b[index])

/** The work that comes into the task: picked, or made elsewhere for this very place in it. */
export function useWork(target: MediaTask, content: Content, problem: Problem) {
  const router = useRouter()
  const writeQuery = usePageQuery()
  // The address that the page was opened with.
  const { query, params } = useRoute()
  const userId = useUserStore().userInfo?.id
  /** Holds the picked work while the merchant is here, in case the phone closes the app. */
  const pickedKey = `task-media:${userId ?? 0}:${String(params.scheduleId)}`
  onScopeDispose(() => workStorage().remove(pickedKey))
  const { device, seen } = target
  const isLoading = ref(false)
  /** The one that was made did not come, and may later. */
  const isExpected = ref(false)
  /** It was made for this task, and is safe whatever becomes of it. */
  const isSaved = ref(false)
  const begin = latestWins()

  /** Begins with the work that the merchant came with, or where they left to make one. */
  async function resume(): Promise<void> {
    const task = seen.plan.value
    const given = Number(query.adId ?? workStorage().read(pickedKey))
    if (query.flow === undefined && isId(given)) return read(given)
    if (query.flow === undefined || !task) return
    const flow = loadCreationFlow(userId, query.flow)
    if (!flow?.target) {
      seen.isChanged.value = true
      return problem.note(t('nt.flowExpired'))
    }
    const { position, replace, scheduleId, assetIds } = flow.target
    const isSame =
      flow.deviceId === device.value?.id &&
      flow.storeId === device.value.storeId &&
      scheduleId === task.scheduleId &&
      isSameList(assetIds, idsOf(task))
    const chosen = assetIds[position] ?? 0
    target.choose(
      replace ? placeOfAsset(chosen, task.assets) : { position: assetPlace(position), isReplacing: false },
    )
    if (!isSame) seen.markChanged()
    const id = flow.resultId ?? given
    if (isId(id)) await read(id)
  }

  async function read(id: number): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    const { works, missing } = await readWorks([id])
    if (!isCurrent()) return
    isLoading.value = false
    isExpected.value = missing.some(isAwaited)
    isSaved.value = works.length > 0
    if (missing[0]) problem.note(missingWorkText(missing[0]))
    else content.take(works)
  }

  function replaceBy(works: Ad[]): void {
    begin()
    isLoading.value = isExpected.value = isSaved.value = false
    content.take(works)
  }

  function pick(picked: Ad[]): void {
    replaceBy(picked)
    if (picked[0]) workStorage().write(pickedKey, String(picked[0].id))
    if (!seen.isChanged.value) problem.clear()
    void focus('#nt-media input')
  }

  function remove(): void {
    replaceBy([])
    workStorage().remove(pickedKey)
    void focus('#nt-choose')
  }

  /** Goes to where it is made. */
  async function leaveToCreate(route: RouteLocationRaw): Promise<void> {
    const task = seen.plan.value
    if (!device.value || !task || seen.isChanged.value) return
    const { id: deviceId, storeId } = device.value
    const { scheduleId } = task
    const flow = saveCreationFlow(userId ?? 0, {
      returnTo: path`/devices/${deviceId}/tasks/${scheduleId}/media`,
      deviceId,
      storeId,
      target: {
        scheduleId,
        position: seen.position.value,
        replace: target.isReplacing.value,
        assetIds: idsOf(task),
      },
    })
    const { path: address, query: itsQuery } = router.resolve(route)
    // Whoever brings the work back steps back to here.
    if (!(await writeQuery((written) => ({ ...written, flow })))) return
    await router.push({ path: address, query: { ...itsQuery, flow } })
  }

  return { isLoading, isExpected, isSaved, resume, pick, remove, leaveToCreate }
}

async function focus(selector: string): Promise<void> {
  await nextTick()
  document.querySelector<HTMLElement>(selector)?.focus()
}
