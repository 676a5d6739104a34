import { onMounted, ref, watch, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute } from 'vue-router'

/**
 * The browser's tab bears the name of the page, which stands in its heading. What this gives is for a screen reader,
 * which hears nothing of a new page by itself: the name of each page but the first.
 */
export function usePageName(): Readonly<Ref<string>> {
  const route = useRoute()
  const { locale } = useI18n()
  const opened = ref('')

  function nameTab(): string {
    const name = document.querySelector('#app h1')?.textContent.trim() ?? ''
    document.title = name ? `${name} · Sovella` : 'Sovella'
    return name
  }

  const pagePath = () => (route.matched.length ? route.path : '')
  onMounted(nameTab)
  watch(locale, nameTab, { flush: 'post' })
  watch(
    pagePath,
    (_path, before) => {
      const name = nameTab()
      if (before) opened.value = name
    },
    { flush: 'post' },
  )
  return opened
}
