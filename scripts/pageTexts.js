// What is imported later waits for the texts that its code names: a page, a sheet or a layer brings its own.
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { dirname, relative, resolve } from 'node:path'
import { normalizePath } from 'vite'
import { root } from './install.js'
import { keyFinder, namesIn } from './textKeys.js'

const source = resolve(root, 'src')
const widgetTexts = { 'zh-HK': 'zh-HK', 'zh-CN': 'zh-CN', 'en-US': 'en-US', ar: 'ar-SA' }

const textFile = /[\\/]messages[\\/](\w+)[\\/]([\w-]+)\.json$/
const importAtOnce = /^(?:import|export)\s(?!type\b)[^'"]*?['"]([^'"]+)['"]/gm
const importLater = /\bimport\(\s*['"]([^'"]+)['"]\s*\)/g

const sourceFiles = () => readdirSync(source, { recursive: true }).map((path) => resolve(source, path))

/** All texts of a language by their keys. */
function textsIn(locale) {
  const texts = {}
  const add = (key, text) => {
    if (typeof text === 'string') texts[key] = text
    else for (const [name, inner] of Object.entries(text)) add(`${key}.${name}`, inner)
  }
  for (const file of sourceFiles()) {
    const [, namespace, language] = file.match(textFile) ?? []
    if (language === locale) add(namespace, JSON.parse(readFileSync(file, 'utf8')))
  }
  return texts
}

/** The file of ours that an import names, if it is one. */
function fileOf(name, importer) {
  if (!/^(@|\.\.?)\//.test(name)) return undefined
  const path = name.startsWith('@/') ? resolve(source, name.slice(2)) : resolve(dirname(importer), name)
  return [path, `${path}.ts`].find((file) => /\.(ts|vue)$/.test(file) && existsSync(file))
}

const nameOf = (file) => normalizePath(relative(source, file))

/** The keys in each pack: those that the start names, and for whatever is imported later those that it adds. */
function packKeys() {
  const keysOf = keyFinder(Object.keys(textsIn('en-US')))
  const files = new Map(
    sourceFiles()
      .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith('.test.ts'))
      .map((file) => {
        const code = readFileSync(file, 'utf8')
        const imported = (pattern) =>
          [...code.matchAll(pattern)].map(([, name]) => fileOf(name, file)).filter((found) => found)
        const keys = namesIn(code).flatMap(keysOf)
        return [file, { keys, atOnce: imported(importAtOnce), later: imported(importLater) }]
      }),
  )
  const keysNamedBy = (page) => {
    const reached = new Set([page])
    for (const file of reached) files.get(file).atOnce.forEach((imported) => reached.add(imported))
    return new Set([...reached].flatMap((file) => files.get(file).keys))
  }

  const start = keysNamedBy(resolve(source, 'main.ts'))
  const packs = new Map([['start', [...start]]])
  for (const page of new Set([...files.values()].flatMap(({ later }) => later))) {
    const added = [...keysNamedBy(page)].filter((key) => !start.has(key))
    if (added.length) packs.set(nameOf(page), added)
  }
  return packs
}

let builtPacks
const packs = () => (builtPacks ??= packKeys())

/** The modules that bring a page its texts in one language, for whoever weighs it. */
export const textModulesOf = (page, locale) =>
  ['start', nameOf(resolve(root, page))]
    .filter((name) => packs().has(name))
    .map((name) => `virtual:texts/${name}.${locale}`)

const listModule = () =>
  `export default { ${Object.keys(widgetTexts)
    .map((locale) => `'${locale}': () => import('virtual:texts/start.${locale}')`)
    .join(', ')} }`

/** Some texts, or all, as the catalog wants them: each group an object. */
function textsModule(texts, keys = Object.keys(texts)) {
  const tree = {}
  for (const key of keys) {
    const groups = key.split('.')
    const name = groups.pop()
    groups.reduce((group, part) => (group[part] ??= {}), tree)[name] = texts[key]
  }
  return `export const texts = ${JSON.stringify(tree)}\n`
}

/** The texts of the start also bring those of the kit, and know where the others of their language are. */
function startModule(locale, others) {
  const loaders = others.map((name) => `'${name}': () => import('virtual:texts/${name}.${locale}')`)
  return `export { default as kit } from 'vant/es/locale/lang/${widgetTexts[locale]}'
    export const packs = { ${loaders.join(',\n')} }`
}

/** @returns {import('vite').Plugin} */
export default function pageTexts() {
  let isRelease = false
  let hasWorkshop = true
  const languages = new Map()
  return {
    name: 'page-texts',
    configResolved({ command, mode }) {
      isRelease = command === 'build'
      hasWorkshop = mode !== 'production'
    },
    resolveId: (id) => (id.startsWith('virtual:texts') ? `\0${id}` : undefined),
    load(id) {
      if (id === '\0virtual:texts') return listModule()
      const [, name, locale] = id.match(/^\0virtual:texts\/(.+)\.([\w-]+)$/) ?? []
      if (!name) return undefined
      if (!languages.has(locale)) languages.set(locale, textsIn(locale))
      const texts = languages.get(locale)
      // While the app is worked on, the start brings all texts.
      if (!isRelease) return textsModule(texts) + startModule(locale, [])
      const others = [...packs().keys()]
        .slice(1)
        .filter((pack) => hasWorkshop || !pack.startsWith('app/gallery/'))
      return textsModule(texts, packs().get(name)) + (name === 'start' ? startModule(locale, others) : '')
    },
    hotUpdate({ file, modules }) {
      const [, , locale] = file.match(textFile) ?? []
      languages.delete(locale)
      const language = this.environment.moduleGraph.getModuleById(`\0virtual:texts/start.${locale}`)
      return language ? [...modules, language] : undefined
    },
    transform(code, id) {
      const file = resolve(id.split('?')[0])
      if (!isRelease || !file.startsWith(source)) return undefined
      const withTexts = code.replace(importLater, (load, name) => {
        const page = fileOf(name, file)
        const pack = page && nameOf(page)
        return packs().has(pack) ? `withTexts(${load}, '${pack}')` : load
      })
      if (withTexts === code) return undefined
      return { code: `import { withTexts } from '@/core/messages/catalog'\n${withTexts}`, map: null }
    },
  }
}
