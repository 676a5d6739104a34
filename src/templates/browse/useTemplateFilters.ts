import { computed, onActivated, onDeactivated, ref, watch, type ComputedRef, type Ref } from 'vue'
import { useRoute, type LocationQueryRaw } from 'vue-router'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { isSameQuery } from '@/core/navigation/isSameQuery'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { parseTemplateFilters, type TemplateFilters } from '../catalog/filters'
import { namesFilters, templatesQuery } from './templatesQuery'

interface TabFilters {
  filters: Readonly<Ref<TemplateFilters>>
  /** There are filters or a search to take back. */
  isNarrowed: ComputedRef<boolean>
  apply: (filters: TemplateFilters) => void
  /** Shows the matches at once; the address follows when the typing rests. */
  search: (keyword: string) => void
  /** Await it before leading on: the way back then finds what is on the screen. */
  writeAddress: () => Promise<boolean>
}

/** What the tab shows, and its address. Both stay as they were while other pages stand in front. */
export function useTemplateFilters(): TabFilters {
  const route = useRoute()
  const writeQuery = usePageQuery()
  const filters = ref(parseTemplateFilters(route.query))
  let isShown = false
  const typing = whenTypingRests(writeAddress)
  let written: LocationQueryRaw | null = null

  function writeAddress(): Promise<boolean> {
    typing.cancel()
    return writeQuery((query) => {
      written = templatesQuery(query, filters.value)
      return isSameQuery(written, query) ? null : written
    })
  }

  function readAddress(): void {
    if (!isShown || route.path !== '/templates') return
    // What the page wrote itself may be older than what has been typed since.
    if (written && isSameQuery(route.query, written)) return
    // Coming back to what is on the screen leaves it there, down to the place in the list.
    if (isSameQuery(route.query, templatesQuery(route.query, filters.value))) return
    if (namesFilters(route.query)) filters.value = parseTemplateFilters(route.query)
    else void writeAddress()
  }
  watch(() => route.query, readAddress)
  onActivated(() => {
    isShown = true
    written = null
    readAddress()
  })
  onDeactivated(() => {
    isShown = false
    typing.cancel()
  })

  const isNarrowed = computed(() => {
    const { keyword, ...chosen } = filters.value
    return keyword.trim() !== '' || Object.values(chosen).some((value) => value !== 'all' && value !== false)
  })

  return {
    filters,
    isNarrowed,
    apply(next) {
      filters.value = { ...next, products: next.kind === 'layout' ? next.products : 'all' }
      void writeAddress()
    },
    search(keyword) {
      filters.value = { ...filters.value, keyword }
      typing.typed()
    },
    writeAddress,
  }
}
