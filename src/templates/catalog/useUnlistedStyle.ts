import { computed } from 'vue'
import { useRecord } from '@/core/async/useRecord'
import { currentLocale, t } from '@/core/messages/catalog'
import type { StyleItem } from './item'
import { styleCatalogItems } from './items'
import { IMAGE_STYLES, loadStyleTemplates, MENU_STYLES, mergeStyleTemplates } from './styles'
import type { TemplateCatalog } from './useTemplateCatalog'

const KINDS = ['image', 'menu'] as const

async function readStyle(key: string): Promise<StyleItem | null> {
  const kind = key.startsWith('menu') ? 'menu' : 'image'
  const styleKey = key.slice(`${kind}--`.length)
  const rows = (await loadStyleTemplates(kind, styleKey)).filter((row) => row.styleKey === styleKey)
  if (!rows.length) return null
  const table = kind === 'menu' ? MENU_STYLES : IMAGE_STYLES
  const styles = mergeStyleTemplates(kind, table, rows, currentLocale(), { partial: true })
  return styleCatalogItems(kind, styles, t).find((item) => item.key === key) ?? null
}

/**
 * The style of a work that the merchant's language or region no longer lists. Asked for by its name, the service still
 * gives it. "missing" where the list has it, too.
 */
export function useUnlistedStyle({ items, states }: TemplateCatalog, wantedKey: () => string) {
  const key = computed(() => {
    const wanted = wantedKey()
    const kind = KINDS.find((one) => wanted.startsWith(`${one}--`))
    const isListed = items.value.some((item) => item.key === wanted)
    return kind && states[kind] === 'ready' && !isListed ? wanted : ''
  })
  const { record, state, refresh } = useRecord({
    id: () => key.value,
    request: async () => ({ data: await readStyle(key.value) }),
  })
  return { style: record, state, refresh }
}
