// Compares the texts of the four locales, and what the code asks for with what they hold.
import { readFileSync, readdirSync } from 'node:fs'
import { root } from './install.js'
import { endingsIn, keyFinder, namesIn } from './textKeys.js'

const locales = ['en-US', 'zh-HK', 'zh-CN', 'ar']
const forms = { 'en-US': [1, 2], 'zh-HK': [1], 'zh-CN': [1], ar: [1, 6] }
// These word a value differently by locale and take a parameter of their own for it.
const ownParameters = /^billing\.[a-zA-Z.]*discount/i
// Read like a text's key, but are what displays call their operations.
const displayOperations = ['net.status']

const files = readdirSync(`${root}/src`, { recursive: true })
  .map((file) => file.replaceAll('\\', '/'))
  .filter((file) => /\.(ts|vue|json)$/.test(file))
const problems = []

function leaves(value, key = '') {
  if (typeof value !== 'object') return [[key, String(value)]]
  return Object.entries(value).flatMap(([name, inner]) => leaves(inner, key ? `${key}.${name}` : name))
}

const literal = /\{'[^']*'\}/g
const parameters = (text) => [...new Set(text.replace(literal, '').match(/\{\w+\}/g) ?? [])].sort().join(' ')

const texts = Object.fromEntries(locales.map((locale) => [locale, new Map()]))
for (const file of files) {
  const [, namespace, locale] = file.match(/\/messages\/([^/]+)\/([^/]+)\.json$/) ?? []
  if (!namespace) continue
  if (!texts[locale]) problems.push(`${file}: no such locale`)
  for (const [key, text] of leaves(JSON.parse(readFileSync(`${root}/src/${file}`, 'utf8')))) {
    if (texts[locale]?.has(`${namespace}.${key}`))
      problems.push(`${file}: ${namespace}.${key} stands elsewhere too`)
    texts[locale]?.set(`${namespace}.${key}`, text)
  }
}

const keys = new Set(locales.flatMap((locale) => [...texts[locale].keys()]))
for (const key of keys) {
  for (const locale of locales) {
    const text = texts[locale].get(key)
    if (text === undefined) {
      problems.push(`${locale}: ${key} is missing`)
      continue
    }
    const count = text.replace(literal, '').split('|').length
    if (!forms[locale].includes(count)) problems.push(`${locale}: ${key} has ${count} plural forms`)
    if (!text.trim()) problems.push(`${locale}: ${key} is empty`)
    if (/[{}]/.test(text.replace(literal, '').replace(/\{\w+\}/g, '')))
      problems.push(`${locale}: ${key} has a brace that belongs to no value`)
    const same = parameters(text) === parameters(texts['en-US'].get(key) ?? text)
    if (!same && !ownParameters.test(key))
      problems.push(`${locale}: ${key} takes other parameters than en-US`)
  }
}

const namespaces = new Set([...keys].map((key) => key.split('.')[0]))
const keysOf = keyFinder([...keys])
const isKnown = (name) => keysOf(name).length > 0 || displayOperations.includes(name)
for (const file of files.filter((name) => !/\.(json|test\.ts)$/.test(name))) {
  const code = readFileSync(`${root}/src/${file}`, 'utf8')
  // What stands in double quotes may be an expression, such as "product.name".
  for (const name of namesIn(code.replaceAll('"', ''))) {
    if (namespaces.has(name.split('.')[0]) && !isKnown(name))
      problems.push(`${file}: ${name} is in no catalog`)
    // Every page that reaches this code would fetch them all.
    if (keysOf(name).length > 100)
      problems.push(`${file}: ${name} may be ${keysOf(name).length} texts, so name its keys or their group`)
  }
  for (const [, key] of code.matchAll(/\bt\(\s*'([^'$]+)'/g)) {
    if (!keys.has(key) && !namespaces.has(key.split('.')[0]))
      problems.push(`${file}: ${key} is in no catalog`)
  }

  // A page is given the texts that its code names.
  if (/\bte?\(\s*`\$\{/.test(code)) problems.push(`${file}: a text's key begins with a value`)
  for (const ending of endingsIn(code)) {
    const hidden = [...keys].find((key) => key.endsWith(ending) && isKnown(key.slice(0, -ending.length)))
    if (hidden) problems.push(`${file}: nobody sees that …${ending} may be ${hidden}, so name the whole key`)
  }
}

for (const problem of problems) console.error(problem)
console.log(`${keys.size} texts in ${locales.length} languages, ${problems.length} problems`)
process.exit(problems.length ? 1 : 0)
