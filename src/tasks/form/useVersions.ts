import { findNewerWork } from '@/ads/newer/newerWork'
import { askForVersion } from '@/ads/newer/versionChoice'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { readWorks } from '@/playback/works/readWorks'
import type { ChosenWorks } from './useChosenWorks'

/**
 * Somebody may have corrected a work since it was chosen. Asked before anything is published, the result has the merchant
 * choose which version plays; false when they decide nothing.
 */
export function useVersions({ works, form, take }: ChosenWorks) {
  /** By work: the newer version that the merchant did not want. */
  const declined = new Map<number, number>()
  const begin = latestWins()

  async function use(newer: Ad, earlier: Ad): Promise<void> {
    const [whole = newer] = (await readWorks([newer.id], { silent: true })).works
    for (const set of [form.seconds, form.plays]) Object.assign(set, { [whole.id]: set[earlier.id] })
    const others = works.value.filter(({ id }) => id !== whole.id)
    take(others.map((work) => (work.id === earlier.id ? whole : work)))
  }

  return async (): Promise<boolean> => {
    const isCurrent = begin()
    const chosen = works.value
    const found = await Promise.all(chosen.map(({ id }) => findNewerWork(id, declined.get(id))))
    for (const [at, work] of chosen.entries()) {
      const newer = found[at]
      if (!newer) continue
      const answer = isCurrent() && (await askForVersion(newer))
      if (!answer) return false
      if (answer === 'own') declined.set(work.id, newer.id)
      else await use(newer, work)
    }
    return isCurrent()
  }
}
