import { reactive, type Ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { pickedMoment, pickerTime } from '@/core/format/pickerTime'
import { trimmed } from '@/core/text/trimmed'
import { playableMedia } from '@/playback/works/playableMedia'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import { taskTiming, type ChosenTimes } from './timing'

export const TASK_NAME_MAX = 100

/** A number for each work, by its id. NaN stands for an emptied input. */
export type ByWork = Record<number, number>

/** How one work plays in a task. */
export interface TaskItemBody {
  adId: number
  imageSeconds: number
  videoPlays: number
}

/** How a picture stays, or how often a film plays. */
export interface PlayingRule {
  seconds: number
  plays: number
}
export const USUAL_RULE: PlayingRule = { seconds: 10, plays: 1 }
const MOST: PlayingRule = { seconds: 600, plays: 20 }
const MINUTE = 60_000

export const hasImages = (work: Ad) => Boolean(playableMedia(work)?.images.length)
export const hasVideos = (work: Ad) => Boolean(playableMedia(work)?.videos.length)

const isWithin = (value: number | undefined, most: number) =>
  Number.isInteger(value) && Number(value) >= 1 && Number(value) <= most

function usualTimes(now = Date.now()): ChosenTimes {
  return {
    startMode: 'now',
    endMode: 'continuous',
    startAt: pickerTime(now + 2 * MINUTE),
    endAt: pickerTime(now + 62 * MINUTE),
  }
}

/** What a merchant sets for a task that plays these works. The page owns the works. */
export function useTaskForm(works: Readonly<Ref<readonly Ad[]>>, name: string) {
  const form = reactive({ name, ...usualTimes(), seconds: {} as ByWork, plays: {} as ByWork })

  /** As if it were opened now. */
  const restart = () => Object.assign(form, { name, ...usualTimes() })

  /** An hour after the start, where no later end was chosen. */
  function setEnd(): void {
    form.endMode = 'specified'
    const start = form.startMode === 'now' ? Date.now() : pickedMoment(form.startAt)
    if (!(pickedMoment(form.endAt) > start)) form.endAt = pickerTime(start + 60 * MINUTE)
  }

  let usual = USUAL_RULE

  /** Keeps what is set for the works that stay, and forgets the others. */
  function ensureDefaults(): void {
    const { seconds, plays } = form
    const forWorks = (known: ByWork, number: number): ByWork =>
      Object.fromEntries(works.value.map(({ id }) => [id, known[id] ?? number]))
    form.seconds = forWorks(seconds, usual.seconds)
    form.plays = forWorks(plays, usual.plays)
  }

  /** How works play for which the merchant has typed nothing else. */
  function setUsual(rule: PlayingRule): void {
    for (const { id } of works.value) {
      if (form.seconds[id] === usual.seconds) form.seconds[id] = rule.seconds
      if (form.plays[id] === usual.plays) form.plays[id] = rule.plays
    }
    usual = rule
  }

  /** The first thing in the name and the content that must change. A task that exists has its name. */
  function problem(requireName = true): { key: string; field: string } | null {
    if (requireName && !trimmed(form.name)) return { key: 'nt.errName', field: 'name' }
    const list = works.value
    if (!list.length || list.length > MAX_TASK_ITEMS) return { key: 'nt.maxItems', field: 'media' }
    const still = list.find((work) => hasImages(work) && !isWithin(form.seconds[work.id], MOST.seconds))
    if (still) return { key: 'nt.errSeconds', field: `sec-${still.id}` }
    const film = list.find((work) => hasVideos(work) && !isWithin(form.plays[work.id], MOST.plays))
    return film ? { key: 'nt.errPlays', field: `plays-${film.id}` } : null
  }

  const taskItems = (): TaskItemBody[] =>
    works.value.map(({ id: adId }) => ({
      adId,
      imageSeconds: form.seconds[adId] ?? USUAL_RULE.seconds,
      videoPlays: form.plays[adId] ?? USUAL_RULE.plays,
    }))

  return Object.assign(form, {
    restart,
    setEnd,
    hasImages,
    hasVideos,
    ensureDefaults,
    setUsual,
    timing: (moment = Date.now()) => taskTiming(form, moment),
    problem,
    taskItems,
  })
}
