/*
 * Checks how version names, service answers and release notes are read, with each case changing
 * one field of a release that is otherwise complete.
 */
import { expect, test } from 'vitest'
import { parseAppUpdate, parseVersionCode, releaseNotesFor } from './release'

const latest = {
  releaseId: 12,
  versionCode: 11300,
  versionName: ' 1.13.0 ',
  notes: { 'en-US': ['Faster', ' ', 3], 'zh-HK': ['更快'], ar: [' '] },
  size: 18_400_000,
  sha256: 'AB'.repeat(32),
  packageName: 'com.example.sovella',
  downloadUrl: 'https://downloads.example.com/sovella.apk',
}
/**
 * `force: 1` is truthy but not `true`, so it reads as not required. The installed version is
 * 11200.
 */
const read = (change: object, hasUpdate: unknown = true) =>
  parseAppUpdate({ hasUpdate, force: 1, latest: { ...latest, ...change } }, 11200)

// 2.0.99 gives 2 * 10000 + 0 * 100 + 99; a minor part of three digits would run into the major
// one.
test.each([
  ['1.12.0', 11200],
  ['2.0.99', 20099],
  ['1.100.0', null],
  ['1.12', null],
  ['1.12.0-beta', null],
])('version %s has the number %s', (name, code) => {
  expect(parseVersionCode(name)).toBe(code)
})

test('a release is read with care, and its notes come in a language that the reader knows', () => {
  const { force, latest: release } = read({})
  expect([force, release?.versionName, release?.sha256]).toEqual([false, '1.13.0', 'ab'.repeat(32)])
  if (!release) throw new Error('no release')
  // The Arabic list holds only a blank and drops out, so English is next. For zh-CN, which is
  // absent, zh-HK is.
  expect(releaseNotesFor(release.notes, 'ar')).toEqual(['Faster'])
  expect(releaseNotesFor(release.notes, 'zh-CN')).toEqual(['更快'])
})

// The first case equals the installed version: only a higher one counts.
test.each([
  { versionCode: 11200 },
  { versionCode: '11300' },
  { versionName: ' ' },
  { size: 0 },
  { sha256: 'ab' },
  { packageName: undefined },
  { downloadUrl: 'http://downloads.example.com/sovella.apk' },
  { downloadUrl: '/sovella.apk' },
])('%j is no update', (change) => {
  expect(read(change)).toEqual({ hasUpdate: false, force: false, latest: null })
})

test('only a plain yes is an update', () => {
  expect(read({}, 'true').hasUpdate).toBe(false)
})
