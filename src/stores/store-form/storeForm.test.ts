import { expect, test } from 'vitest'
import type { Store } from '@/core/api/stores'
import { centredSquare, logoFileName } from './cropLogoSquare'
import { industryChoices, industryLabel } from './industries'
import { buildStorePayload, storeFormValues, validateStoreForm } from './storeForm'

const store = { id: 4, name: 'Mei’s', industry: 'food', logoUrl: '/a', images: ['/a', '/b'] } as Store

test('asks for a name and an industry and counts an emoji as one character', () => {
  expect(validateStoreForm(storeFormValues(null), null)).toEqual({
    name: 'u.storeForm.nameRequired',
    industry: 'u.storeForm.industryRequired',
  })
  const values = { ...storeFormValues(store), name: ` ${'🍜'.repeat(40)} `, address: 'a'.repeat(101) }
  expect(validateStoreForm(values, store)).toEqual({ address: 'u.storeForm.addressTooLong' })
})

test('lets a name from before the limit stay until it is edited', () => {
  const older = { ...store, name: 'n'.repeat(45) }
  const values = storeFormValues(older)
  expect(validateStoreForm({ ...values, name: `${values.name} ` }, older)).toEqual({})
  expect(validateStoreForm({ ...values, name: 'n'.repeat(44) }, older)).toHaveProperty('name')
})

test('keeps an industry that is no longer offered as the last choice', () => {
  const labels = industryChoices('education').map((industry) => industryLabel(industry))
  expect(labels).toEqual(['Food & dining', 'Retail', 'Local services', 'Other', 'Education'])
  expect(industryChoices('retail')).toHaveLength(4)
  expect(industryLabel('constructor')).toBe('constructor')
})

test.each([
  ['a new store without a logo', null, '', { logoUrl: '', images: [] }],
  ['a new store with one', null, '/n', { logoUrl: '/n', images: ['/n'] }],
  ['the same logo', store, '/a', {}],
  ['another logo', store, '/b', { logoUrl: '/b', images: ['/b', '/a'] }],
  ['no logo any more', store, '', { logoUrl: '', images: ['/b'] }],
  ['pictures as text', { ...store, images: '["/c", "", 7]' }, '/n', { logoUrl: '/n', images: ['/n', '/c'] }],
  ['unreadable pictures', { ...store, images: '[' }, '/n', { logoUrl: '/n', images: ['/n'] }],
])('sends %s', (_, before, logoUrl, pictures) => {
  const payload = buildStorePayload({ ...storeFormValues(store), name: ' Mei’s ', logoUrl }, before as Store)
  expect(payload).toEqual({ name: 'Mei’s', industry: 'food', address: '', intro: '', ...pictures })
})

test.each([
  [3000, 2000, { x: 500, y: 0, side: 2000, output: 512 }],
  [300, 500, { x: 0, y: 100, side: 300, output: 300 }],
  [1, 1, { x: 0, y: 0, side: 1, output: 1 }],
])('cuts a logo out of the middle of %i × %i', (width, height, square) => {
  expect(centredSquare(width, height, 512)).toEqual(square)
})

test.each([
  ['shop.front.PNG', 'image/webp', 'shop.front.webp'],
  ['shop.front.PNG', 'image/jpeg', 'shop.front.jpg'],
  ['', 'image/webp', 'logo.webp'],
])('names the logo made of “%s”', (picked, type, name) => {
  expect(logoFileName(picked, type)).toBe(name)
})
