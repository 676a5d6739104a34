import { computed, ref, shallowRef, watch } from 'vue'
import { listGeneratedMedia } from '@/ads/adContent'
import { getAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import type { MediaItem } from '@/core/media/mediaItem'
import { parseCreationDraft, type CreationDraft, type DraftAncestor } from '../engine/draft/creationDraft'

interface EarlierVersion {
  draft: CreationDraft
  media: MediaItem[]
}

async function readVersion({ id }: DraftAncestor): Promise<EarlierVersion | null> {
  const { data: ad } = await getAd(id)
  const draft = parseCreationDraft(ad)
  const media = listGeneratedMedia(ad)
  return draft && media.length > 0 ? { draft, media } : null
}

/** One of the versions before a result, beginning with the last, for as long as somebody looks at it. */
export function useEarlierVersion(isOpen: () => boolean, ancestors: () => readonly DraftAncestor[]) {
  const begin = latestWins()
  const chosen = shallowRef<DraftAncestor>()
  const version = shallowRef<EarlierVersion | null>(null)
  const hasFailed = ref(false)

  async function load(ancestor: DraftAncestor | undefined): Promise<void> {
    const isCurrent = begin()
    chosen.value = ancestor
    version.value = null
    hasFailed.value = false
    if (!ancestor) return
    const found = await readVersion(ancestor).catch(() => null)
    if (!isCurrent()) return
    version.value = found
    hasFailed.value = !found
  }
  watch(isOpen, (open) => load(open ? ancestors().at(-1) : undefined), { immediate: true })

  const state = computed(() => (version.value ? 'ready' : hasFailed.value ? 'failed' : 'loading'))
  return { chosen, version, state, load }
}
