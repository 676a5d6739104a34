// What is imported later waits for the texts that its code names: a page, a sheet or a layer brings its own.
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { normalizePath } from 'vite'
import { root } from './install.js'

const source = resolve(root, 'src')
const widgetTexts = { 'zh-HK': 'zh-HK', 'zh-CN': 'zh-CN', 'en-US': 'en-US', ar: 'ar-SA' }

const importAtOnce = /^(?:import|export)\s(?!type\b)[^'"]*?['"]([^'"]+)['"]/gm
const importLater = /\bimport\(\s*['"]([^'"]+)['"]\s*\)/g

const sourceFiles = readdirSync(source, { recursive: true }).map((path) => resolve(source, path))
// A large namespace has a file with each subject that shows it.
const namespaces = [
  ...new Set(
    sourceFiles.flatMap((path) => path.match(/(?<=[\\/]messages[\\/])\w+(?=[\\/]en-US\.json$)/) ?? []),
  ),
]
const named = new RegExp(`['"\`](${namespaces.join('|')})\\.[\\w$]`, 'g')

/** The file of ours that an import names, if it is one. */
function fileOf(name, importer) {
  if (!/^(@|\.\.?)\//.test(name)) return undefined
  const path = name.startsWith('@/') ? resolve(source, name.slice(2)) : resolve(dirname(importer), name)
  return [path, `${path}.ts`].find((file) => /\.(ts|vue)$/.test(file) && existsSync(file))
}

function importedFiles(file, code, pattern) {
  return [...code.matchAll(pattern)].map(([, name]) => fileOf(name, file)).filter((found) => found)
}

/** The namespaces whose texts a page names, in its own file or in what that imports at once. */
function textsOf(page) {
  const found = new Set()
  const files = new Set([page])
  for (const file of files) {
    const code = readFileSync(file, 'utf8')
    for (const [, namespace] of code.matchAll(named)) found.add(namespace)
    for (const imported of importedFiles(file, code, importAtOnce)) files.add(imported)
  }
  return [...found].sort()
}

/** The namespaces by the file that delivers them: those of the start first, then one for all that the same pages need. */
function packTexts() {
  const start = textsOf(resolve(source, 'main.ts'))
  const code = sourceFiles.filter((file) => /(?<!\.test)\.(ts|vue)$/.test(file))
  const pages = new Set(code.flatMap((file) => importedFiles(file, readFileSync(file, 'utf8'), importLater)))
  const users = new Map(namespaces.map((namespace) => [namespace, []]))
  for (const page of pages) for (const namespace of textsOf(page)) users.get(namespace).push(page)

  const packs = new Map([['', start]])
  for (const [namespace, its] of users) {
    if (start.includes(namespace)) continue
    const sharers = its.join() || namespace
    packs.set(sharers, [...(packs.get(sharers) ?? []), namespace])
  }
  return [...packs.values()]
}

const nameOf = (pack, index) => (index === 0 ? 'start' : pack.join('-'))

/** The modules that bring a page its texts in one language, for whoever weighs it. */
export function textModulesOf(page, locale) {
  const wanted = textsOf(resolve(root, page))
  return packTexts()
    .map((pack, index) => ({ name: nameOf(pack, index), pack }))
    .filter(({ name, pack }) => name === 'start' || pack.some((namespace) => wanted.includes(namespace)))
    .map(({ name }) => `virtual:texts/${name}.${locale}`)
}

const kitTexts = (locale) => `export { default as kit } from 'vant/es/locale/lang/${widgetTexts[locale]}'`
const textFile = /[\\/]messages[\\/]\w+[\\/]([\w-]+)\.json$/

/** While the app is worked on, one module holds all texts of a language, new ones too. */
function wholeLanguage(locale) {
  const files = readdirSync(source, { recursive: true }).filter(
    (path) => path.match(textFile)?.[1] === locale,
  )
  const texts = files.map(
    (path) => `'${normalizePath(path)}': ${readFileSync(resolve(source, path), 'utf8')}`,
  )
  return `export const texts = { ${texts.join()} }; export const packs = []; ${kitTexts(locale)}`
}

const listModule = () =>
  `export default { ${Object.keys(widgetTexts)
    .map((locale) => `'${locale}': () => import('virtual:texts/start.${locale}')`)
    .join(', ')} }`

function packModule(packs, name, locale) {
  const pack = packs.find((its, index) => nameOf(its, index) === name)
  const files = pack.map((namespace) => `/src/**/messages/${namespace}/${locale}.json`)
  const texts = `export const texts = import.meta.glob(${JSON.stringify(files)}, { eager: true, import: 'default' })`
  if (name !== 'start') return texts
  const others = packs
    .slice(1)
    .map(
      (its) =>
        `{ namespaces: ${JSON.stringify(its)}, load: () => import('virtual:texts/${nameOf(its)}.${locale}') }`,
    )
  return `${texts}
    ${kitTexts(locale)}
    export const packs = [${others.join(',\n')}]`
}

/** @returns {import('vite').Plugin} */
export default function pageTexts() {
  let packs = []
  let isRelease = false
  return {
    name: 'page-texts',
    configResolved({ command }) {
      isRelease = command === 'build'
      if (isRelease) packs = packTexts()
    },
    resolveId: (id) => (id.startsWith('virtual:texts') ? `\0${id}` : undefined),
    load(id) {
      if (id === '\0virtual:texts') return listModule()
      const [, name, locale] = id.match(/^\0virtual:texts\/(.+)\.([\w-]+)$/) ?? []
      if (!name) return undefined
      return isRelease ? packModule(packs, name, locale) : wholeLanguage(locale)
    },
    hotUpdate({ file, modules }) {
      const [, locale] = file.match(textFile) ?? []
      const language = this.environment.moduleGraph.getModuleById(`\0virtual:texts/start.${locale}`)
      return language ? [...modules, language] : undefined
    },
    transform(code, id) {
      const file = resolve(id.split('?')[0])
      if (!isRelease || !file.startsWith(source)) return undefined
      const withTexts = code.replace(importLater, (load, name) => {
        const page = fileOf(name, file)
        const wanted = page ? textsOf(page).filter((namespace) => !packs[0].includes(namespace)) : []
        return wanted.length ? `withTexts(${load}, ${JSON.stringify(wanted)})` : load
      })
      if (withTexts === code) return undefined
      return { code: `import { withTexts } from '@/core/messages/catalog'\n${withTexts}`, map: null }
    },
  }
}
