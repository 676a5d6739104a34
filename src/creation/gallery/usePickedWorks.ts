import { onScopeDispose } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { getAdPlayableMedia } from '@/core/api/ads'
import { playableMedia, resolvePlayableMedia } from '@/tasks/works/playableMedia'

interface Picks {
  picked: () => readonly Ad[]
  max: () => number
  update: (picked: Ad[]) => void
}

/** Takes works into the host's list and out of it again. With room for one, a new pick takes its place. */
export function usePickedWorks({ picked, max, update }: Picks): { toggle: (work: Ad) => Promise<void> } {
  const { t } = useI18n()
  let isResolving = false
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** The work with its media; null when it has none or nobody waits for it any more. */
  async function withMedia(work: Ad): Promise<Ad | null> {
    if (playableMedia(work)) return work
    if (isResolving) return null
    isResolving = true
    const resolved = await resolvePlayableMedia(work, getAdPlayableMedia)
    isResolving = false
    if (isGone) return null
    if (playableMedia(resolved)) return resolved
    showToast(t('cg.noPlayable'))
    return null
  }

  async function toggle(work: Ad): Promise<void> {
    const isSame = ({ id }: Ad) => id === work.id
    if (picked().some(isSame)) return update(picked().filter((one) => !isSame(one)))
    const isFull = () => max() > 1 && picked().length >= max()
    const refuse = () => void showToast(t('creator.selectionLimit', { n: max() }, max()))
    if (isFull()) return refuse()

    const playable = await withMedia(work)
    if (!playable || picked().some(isSame)) return
    // Others may have been picked meanwhile.
    if (isFull()) return refuse()
    update(max() === 1 ? [playable] : [...picked(), playable])
  }

  return { toggle }
}
