// Adds up what a first visit downloads, compressed, and holds it against the budget.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { root } from './install.js'
import { textModulesOf } from './pageTexts.js'

const budgets = [
  { name: 'sign-in', page: 'src/account/sign-in/LoginPage.vue', locale: 'zh-HK', most: 140 },
  { name: 'sign-in in Arabic', page: 'src/account/sign-in/LoginPage.vue', locale: 'ar', most: 190 },
  { name: 'home in Arabic', page: 'src/home/HomePage.vue', locale: 'ar', most: 260 },
  { name: 'talk', page: 'src/chat/CreatorChatPage.vue', locale: 'zh-HK', most: 305 },
  {
    name: 'template form',
    page: 'src/creation/template/TemplateCreationPage.vue',
    locale: 'zh-HK',
    most: 260,
  },
  { name: 'canvas', page: 'src/canvas/editor/CanvasPage.vue', locale: 'zh-HK', most: 200 },
  { name: 'canvas, drawn', page: 'src/canvas/editor/CanvasStage.vue', locale: 'zh-HK', most: 250 },
]

const manifest = JSON.parse(readFileSync(`${root}/dist/.vite/manifest.json`, 'utf8'))

function filesOf(key, seen = new Set()) {
  const chunk = manifest[key]
  if (!chunk || seen.has(key)) return []
  seen.add(key)
  const imported = (chunk.imports ?? []).flatMap((inner) => filesOf(inner, seen))
  return [chunk.file, ...(chunk.css ?? []), ...(chunk.assets ?? []), ...imported]
}

// Letters are fetched in Arabic only, and the whole face for those that the language itself does not have.
const isFetched = (file, locale) =>
  !file.endsWith('.woff2') || (locale === 'ar' && !file.includes('ibm-plex'))

const weigh = (file) => gzipSync(readFileSync(`${root}/dist/${file}`)).length / 1000

let tooLarge = false
for (const { name, page, locale, most } of budgets) {
  if (!manifest[page]) throw new Error(`${page} is no page of the release`)
  const files = new Set(['index.html', page, ...textModulesOf(page, locale)].flatMap((key) => filesOf(key)))
  const total = [...files, 'index.html']
    .filter((file) => isFetched(file, locale))
    .reduce((sum, file) => sum + weigh(file), 0)
  console.log(`${name}: ${total.toFixed(0)} kB compressed, at most ${most} kB`)
  if (total > most) tooLarge = true
}
process.exit(tooLarge ? 1 : 0)
