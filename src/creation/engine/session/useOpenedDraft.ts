import { ref, shallowRef, watch, type Ref } from 'vue'
import { useRoute, useRouter, type LocationQuery } from 'vue-router'
import { adOnCanvasBefore } from '@/ads/canvas/canvasBefore'
import { madeCharacter } from '@/characters/create/madeCharacter'
import { latestWins } from '@/core/async/latestWins'
import { contextQuery } from '@/core/navigation/contextQuery'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { asText, isId } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { useUserStore } from '@/core/stores/user'
import { openDraft, type NewDraft, type OpenedDraft } from './openDraft'
import { draftIdOfAd, sessionCopy } from './sessionCopy'
import { unfinishedDraft } from './unfinishedDraft'

/** The draft that an address names; empty where it asks for a new one. */
export function draftIdIn({ draft, adId }: LocationQuery): string {
  return asText(draft) || (adId ? draftIdOfAd(Number(adId)) : '')
}

const idOf = (value: unknown) => (isId(Number(value)) ? Number(value) : 0)

/** A draft that is ready to be worked on, and the name that its page has in the address. */
export interface DraftOnPage extends OpenedDraft {
  draftId: Ref<string>
  /** When the merchant left it unfinished, for one that was opened in place of a new one. */
  unfinishedSince?: number
  /** What the merchant left unfinished on an earlier version of the ad, before somebody made this one. */
  earlier?: { keptAt: number; open: () => void }
  /** The merchant comes from the canvas to change what its ad was made of, and not to see that ad once more. */
  isToChange?: boolean
}

/**
 * The draft that a creation page's address asks for. While it is open, `useCreatorDraft` works on it; both follow each other
 * when the address comes to name another one.
 */
export function useOpenedDraft(rules: NewDraft) {
  const route = useRoute()
  const router = useRouter()
  const user = useUserStore()
  const writeQuery = usePageQuery()
  const begin = latestWins()
  // A new one for each draft: the one before may be closing still, and must not write under the next one's name.
  let draftId = ref('')
  const stage = ref<'loading' | 'open' | 'failed' | 'unsupported'>('loading')
  const opened = shallowRef<DraftOnPage | null>(null)
  /** Why none could be opened. */
  const failure = shallowRef<unknown>(null)

  async function load(): Promise<void> {
    const isCurrent = begin()
    const { query } = route
    const { key, adId, storeId, characterSource, characterId } = query
    const wanted = { adId: idOf(adId), storeId: idOf(storeId) }
    const named = draftIdIn(query)
    const { method } = rules
    const isNamed = query.draft || characterId || (method === 'ai' && query.conv)
    const unfinishedOn = (adId: number) =>
      unfinishedDraft(user.userInfo?.id, { ...wanted, adId, key, method })
    const unfinished = isNamed ? null : unfinishedOn(wanted.adId)
    draftId = ref(unfinished?.draftId ?? (named || newRequestId()))
    // A finished ad's next version has none of its own yet.
    const ownId = unfinished?.adId ?? wanted.adId
    opened.value = null
    stage.value = 'loading'
    void writeQuery((written) => {
      const isAsLoaded = draftIdIn(written) === named
      if (!isAsLoaded || named === draftId.value) return null
      return { ...written, draft: draftId.value, adId: ownId || undefined }
    })
    const made = madeCharacter.value
    const asked = {
      ...wanted,
      adId: ownId,
      draftId: draftId.value,
      character: characterId ? `${asText(characterSource)}:${Number(characterId)}` : '',
      madeCharacter: made?.form === route.fullPath ? made.key : '',
      hasTalk: query.conv !== undefined,
    }
    try {
      if (adId !== undefined && !wanted.adId) throw new Error('no ad has such a number')
      const found = await openDraft(asked, rules)
      if (!isCurrent()) return
      if (found && found.draft.method !== rules.method) return await moveOn(found)
      const isToChange = !query.draft && adOnCanvasBefore() !== null
      const earlier = found?.saved?.ancestors.flatMap(({ id }) => unfinishedOn(id) ?? []).at(-1)
      opened.value = found && {
        ...found,
        draftId,
        isToChange,
        earlier: earlier && { keptAt: earlier.keptAt, open: () => openKept(earlier.draftId) },
        unfinishedSince: adId ? 0 : unfinished?.keptAt,
      }
      stage.value = found ? 'open' : 'unsupported'
      if (found && !found.problem && (asked.character || asked.madeCharacter)) takeCharacter(found)
    } catch (error) {
      if (!isCurrent()) return
      failure.value = error
      stage.value = 'failed'
    }
  }

  const openKept = (draft: string) => void writeQuery(({ adId: _, ...query }) => ({ ...query, draft }))

  /** To the page that such drafts are made on. */
  async function moveOn({ adId, draft }: OpenedDraft): Promise<void> {
    const path = draft.method === 'ai' ? '/create/ai' : '/create/template'
    const named = { ...(adId > 0 && { adId: String(adId) }), draft: draftId.value }
    if (await router.replace({ path, query: { ...contextQuery(route.query), ...named } }))
      stage.value = 'failed'
  }

  /** From now on the draft has it: a character that is taken out must not come back with a reload. */
  function takeCharacter({ adId, step, draft, baseline }: OpenedDraft): void {
    const isKept = sessionCopy(user.userInfo?.id, draftId.value).write({ adId, step, draft, baseline })
    madeCharacter.value = null
    if (!isKept) return
    void writeQuery(({ characterSource: _source, characterId, ...query }) => (characterId ? query : null))
  }

  // The address names other pages, too, by the time that this one goes.
  const { path } = route
  watch(
    () => draftIdIn(route.query),
    (named) => named !== draftId.value && route.path === path && load(),
  )
  watch(
    () => user.userInfo?.id,
    () => {
      begin()
      opened.value = null
      stage.value = 'failed'
    },
  )
  void load()

  return { stage, opened, failure, load }
}
