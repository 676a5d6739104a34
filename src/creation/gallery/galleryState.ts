import type { LocationQuery } from 'vue-router'
import { asText } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import { SCENE_KEY_PATTERN } from '@/templates/catalog/keys'

export const SEARCH_LENGTH = 100

/** What the gallery shows. Its host keeps it. */
export interface GalleryState {
  /** Ways to a new ad, or the works that there are. */
  tab: 'new' | 'works'
  /** Search in the templates. */
  q: string
  /** A scene key, or "all". */
  cat: string
  /** Search in the works. */
  wq: string
  wf: 'all' | 'image' | 'video'
}

type Tab = GalleryState['tab']

/** The state as an address writes it; what it says wrongly counts as not said. */
export function parseGalleryState(query: LocationQuery, defaultTab: Tab): GalleryState {
  const text = (value: unknown) => cutText(asText(value), SEARCH_LENGTH)
  const { tab, cat, wf } = query
  return {
    tab: tab === 'new' || tab === 'works' ? tab : defaultTab,
    q: text(query.q),
    cat: typeof cat === 'string' && SCENE_KEY_PATTERN.test(cat) ? cat : 'all',
    wq: text(query.wq),
    wf: wf === 'image' || wf === 'video' ? wf : 'all',
  }
}

/** Only what differs from a gallery that was just opened. */
export function galleryStateQuery(state: GalleryState, defaultTab: Tab): Record<string, string> {
  const said = {
    tab: state.tab === defaultTab ? '' : state.tab,
    q: state.q.trim(),
    cat: state.cat === 'all' ? '' : state.cat,
    wq: state.wq.trim(),
    wf: state.wf === 'all' ? '' : state.wf,
  }
  return Object.fromEntries(Object.entries(said).filter(([, value]) => value))
}
