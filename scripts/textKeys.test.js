import { expect, it } from 'vitest'
import { endingsIn, keyFinder, namesIn } from './textKeys.js'

const keysOf = keyFinder([
  'dev.title',
  'dev.err.offline',
  'dev.err.offlineTitle',
  'dev.err.refused',
  'me.title',
])

it.each([
  ["t(isNew ? 'dev.title' : 'me.title')", ['dev.title', 'me.title']],
  ['<I18nT keypath="dev.title" />', ['dev.title']],
  ['t(`dev.err.${state.code}`)', ['dev.err.offline', 'dev.err.offlineTitle', 'dev.err.refused']],
  [
    "t(`dev.${late ? 'err.refused' : { a: 'title' }[a]}`)",
    ['dev.title', 'dev.err.offline', 'dev.err.offlineTitle', 'dev.err.refused'],
  ],
  ['t(`dev.err.${code}Title`)', ['dev.err.offlineTitle']],
  ["const group = 'dev.err'", ['dev.err.offline', 'dev.err.offlineTitle', 'dev.err.refused']],
  ["device.title + 'dev'", []],
])('finds the texts that %s names', (code, keys) => {
  expect(namesIn(code).flatMap(keysOf)).toEqual(keys)
})

it.each([
  ['`${key}Title`', ['Title']],
  ["key + '.title'", ['.title']],
  ['`${width}px`', []],
])('sees what %s puts behind a value', (code, found) => {
  expect(endingsIn(code)).toEqual(found)
})
