import { onScopeDispose, ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { getAdPlayableMedia } from '@/core/api/ads'
import { failureText } from '@/core/http/client'
import { isRecordMissing, type ApiError } from '@/core/http/errors'
import { playableMedia, resolvePlayableMedia } from '@/playback/works/playableMedia'

interface Picks {
  picked: () => readonly Ad[]
  max: () => number
  update: (picked: Ad[]) => void
}

/** Takes works into the host's list and out of it again. With room for one, a new pick takes its place. */
export function usePickedWorks({ picked, max, update }: Picks) {
  const { t } = useI18n()
  /** The service is asked for the media of one work at a time. */
  const resolvingId = ref(0)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** The work with its media; null when it has none or nobody waits for it any more. */
  async function withMedia(work: Ad): Promise<Ad | null> {
    if (playableMedia(work)) return work
    if (resolvingId.value) return null
    resolvingId.value = work.id
    let failure = ''
    const resolved = await resolvePlayableMedia(work, (id) =>
      getAdPlayableMedia(id).catch((error: ApiError) => {
        if (!isRecordMissing(error)) failure = failureText(error)
        throw error
      }),
    )
    resolvingId.value = 0
    if (isGone) return null
    if (playableMedia(resolved)) return resolved
    showToast(failure || t('cg.noPlayable'))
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

  return { resolvingId, toggle }
}
