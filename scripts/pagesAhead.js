// The code of the page that an address opens is fetched beside the app's own, which asks for it only once it runs.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { root } from './install.js'

// The app is opened at its tabs and at its sign-in page.
const openedPages = /page\('([^':]+)', '\w+', \(\) => import\('@\/([^']+)'\), \{ (?:tab|public):/g

function filesOf(chunk, bundle, found = new Set()) {
  if (!chunk || found.has(chunk.fileName)) return found
  found.add(chunk.fileName)
  for (const style of chunk.viteMetadata?.importedCss ?? []) found.add(style)
  for (const name of chunk.imports) filesOf(bundle[name], bundle, found)
  return found
}

/** Runs in the page, once the start picture is painted. Whoever is not signed in is led to the sign-in page. */
function fetchAhead(pages) {
  const isSignedIn = () => {
    try {
      return localStorage.getItem('access_token') !== null
    } catch {
      return false
    }
  }
  const fetchFiles = () => {
    for (const file of pages[isSignedIn() ? location.pathname : '/login'] ?? []) {
      const link = document.createElement('link')
      const isStyle = file.endsWith('.css')
      link.rel = isStyle ? 'preload' : 'modulepreload'
      if (isStyle) link.as = 'style'
      link.crossOrigin = ''
      link.href = `/${file}`
      document.head.append(link)
    }
  }
  requestAnimationFrame(() => setTimeout(fetchFiles))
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
        const start = filesOf(
          chunks.find(({ isEntry }) => isEntry),
          bundle,
        )
        const routes = readFileSync(`${root}/src/app/routes.ts`, 'utf8')
        const pages = [...routes.matchAll(openedPages)].map(([, path, page]) => {
          const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId === resolve(root, 'src', page))
          return [path, [...filesOf(chunk, bundle)].filter((file) => !start.has(file))]
        })
        const children = `(${fetchAhead})(${JSON.stringify(Object.fromEntries(pages))})`
        return [{ tag: 'script', children, injectTo: 'head' }]
      },
    },
  }
}
