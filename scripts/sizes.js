// Adds up what a first visit downloads, compressed, and holds it against the budget.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { root } from './install.js'

const budgets = [
  { name: 'sign-in', page: 'src/account/sign-in/LoginPage.vue', texts: ['ar'], most: 200 },
  { name: 'home', page: 'src/home/HomePage.vue', texts: ['ar', 'ar.shop'], most: 260 },
]

const manifest = JSON.parse(readFileSync(`${root}/dist/.vite/manifest.json`, 'utf8'))

function filesOf(key, seen = new Set()) {
  const chunk = manifest[key]
  if (!chunk || seen.has(key)) return []
  seen.add(key)
  const imported = (chunk.imports ?? []).flatMap((inner) => filesOf(inner, seen))
  return [chunk.file, ...(chunk.css ?? []), ...(chunk.assets ?? []), ...imported]
}

// The whole Arabic face is fetched only for letters that the language itself does not have.
const isFetchedLater = (file) => file.includes('ibm-plex')

const weigh = (file) => gzipSync(readFileSync(`${root}/dist/${file}`)).length / 1000

let tooLarge = false
for (const { name, page, texts, most } of budgets) {
  if (!manifest[page]) continue
  const packs = texts.map((pack) => `src/core/messages/packs/${pack}.ts`)
  const files = new Set(['index.html', page, ...packs].flatMap((key) => filesOf(key)))
  const total = [...files, 'index.html']
    .filter((file) => !isFetchedLater(file))
    .reduce((sum, file) => sum + weigh(file), 0)
  console.log(`${name}: ${total.toFixed(0)} kB compressed, at most ${most} kB`)
  if (total > most) tooLarge = true
}
process.exit(tooLarge ? 1 : 0)
