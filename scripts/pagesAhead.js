// The code and texts of the page that an address opens are fetched beside the app's own code, which asks for them only
// once it runs.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { normalizePath } from 'vite'
import { detectLocale, SUPPORTED_LOCALES } from '../src/core/messages/systemLocale.ts'
import { root } from './install.js'
import { textModulesOf } from './pageTexts.js'

// The app is opened at its tabs, over which its layers lie, and at its sign-in page.
const openedPages = /page\(\s*'([^':]+)',\s*'\w+',\s*\(\) => import\('@\/([^']+)'\),\s*\{ (tab|public):/g
const layers = 'app/MerchantLayers.vue'

function filesOf(chunk, bundle, found = new Set()) {
  if (!chunk || found.has(chunk.fileName)) return found
  found.add(chunk.fileName)
  for (const style of chunk.viteMetadata?.importedCss ?? []) found.add(style)
  for (const name of chunk.imports) filesOf(bundle[name], bundle, found)
  return found
}

/** Runs in the page, as soon as the start picture is painted. Whoever is not signed in is led to the sign-in page. */
function fetchAhead(pages, systemLocale) {
  const stored = (key) => {
    try {
      return localStorage.getItem(key)
    } catch {
      return null
    }
  }
  const begin = () => {
    const page = pages[stored('access_token') ? location.pathname : '/login']
    const locale = stored('locale') ?? systemLocale()
    for (const file of [...(page?.texts[locale] ?? []), ...(page?.files ?? [])]) {
      const link = document.createElement('link')
      const isStyle = file.endsWith('.css')
      link.rel = isStyle ? 'preload' : 'modulepreload'
      if (isStyle) link.as = 'style'
      link.crossOrigin = ''
      link.href = `/${file}`
      document.head.append(link)
    }
    // The first question about dates takes a phone 150 ms, and it has nothing else to do now.
    new Date().toLocaleTimeString(locale)
  }
  // The second frame comes once the picture of the first is on the screen.
  requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(begin)))
}

/** @returns {import('vite').Plugin} */
export default function pagesAhead() {
  return {
    name: 'pages-ahead',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle }) {
        const chunks = Object.values(bundle)
        const entry = chunks.find(({ isEntry }) => isEntry)
        const start = filesOf(entry, bundle)
        const filesFor = (modules) => {
          const wanted = chunks.filter(({ facadeModuleId }) => modules.includes(facadeModuleId))
          const files = new Set(wanted.flatMap((chunk) => [...filesOf(chunk, bundle)]))
          return [...files].filter((file) => !start.has(file))
        }

        const routes = readFileSync(`${root}/src/app/routes.ts`, 'utf8')
        const pages = [...routes.matchAll(openedPages)].map(([, path, page, kind]) => {
          const parts = [page, ...(kind === 'tab' ? [layers] : [])].map((name) =>
            normalizePath(resolve(root, 'src', name)),
          )
          const texts = SUPPORTED_LOCALES.map((locale) => {
            const modules = parts.flatMap((part) => textModulesOf(part, locale))
            return [locale, filesFor(modules.map((module) => `\0${module}`))]
          })
          return [
            path,
            { files: parts.flatMap((part) => filesFor([part])), texts: Object.fromEntries(texts) },
          ]
        })
        const given = JSON.stringify(Object.fromEntries(pages))
        return [{ tag: 'script', children: `(${fetchAhead})(${given}, ${detectLocale})`, injectTo: 'body' }]
      },
    },
  }
}
