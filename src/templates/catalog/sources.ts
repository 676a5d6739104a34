import { ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { getCurrency } from '@/core/format/money'
import { errorCode } from '@/core/http/errors'
import { currentLocale } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { listCanvasTemplates, listLayoutTemplates, listVideoScriptTemplates } from './api'
import { getTemplateRegion } from './region'
import { loadStyleTemplates } from './styles'

export type SourceState = 'loading' | 'ready' | 'error'

/** One list of the service as one screen has it. */
export interface TemplateSource<Row> {
  /** Null before the first answer. */
  rows: ShallowRef<readonly Row[] | null>
  state: Ref<SourceState>
  /** A failed load leaves what an earlier one brought, and a ready list stays ready meanwhile. */
  load: (isCurrent: () => boolean) => Promise<void>
  forget: () => void
}

/** Whom an answer is for: another language, currency or region has other templates. */
const audience = () =>
  [useUserStore().userInfo?.id, currentLocale(), getCurrency(), getTemplateRegion()].join()

/** Each screen that opens the source begins with what it said last, so that a chosen template is there at once. */
function source<Row>(request: () => Promise<readonly Row[]>): () => TemplateSource<Row> {
  let last: { audience: string; rows: readonly Row[] } | null = null

  return () => {
    const rows = shallowRef(last?.audience === audience() ? last.rows : null)
    const state = ref<SourceState>(rows.value ? 'ready' : 'loading')
    return {
      rows,
      state,
      async load(isCurrent) {
        if (state.value !== 'ready') state.value = 'loading'
        try {
          const list = await request()
          if (!isCurrent()) return
          // An answer that says nothing new draws nothing anew.
          if (JSON.stringify(list) !== JSON.stringify(rows.value)) rows.value = list
          last = { audience: audience(), rows: list }
          state.value = 'ready'
        } catch {
          if (isCurrent()) state.value = 'error'
        }
      },
      forget() {
        rows.value = null
        state.value = 'loading'
      },
    }
  }
}

/** A service without a canvas editor has no such list, and nothing is missing then. */
function canvasRows() {
  return listCanvasTemplates({ silent: true }).catch((error: unknown) => {
    if (errorCode(error) === 404) return []
    throw error
  })
}

const image = source(() => loadStyleTemplates('image', '', true))
const menu = source(() => loadStyleTemplates('menu', '', true))
const video = source(() => listVideoScriptTemplates({ silent: true }))
const layout = source(() => listLayoutTemplates({ type: 'image' }))
const canvas = source(canvasRows)

export function openTemplateSources() {
  return { image: image(), menu: menu(), video: video(), layout: layout(), canvas: canvas() }
}
