import { describe, expect, it } from 'vitest'
import { setCurrency } from '@/core/format/money'
import type { Product } from '../../productRecord'
import {
  changedProductFields,
  emptyProductForm,
  formToPayload,
  productPatch,
  productToForm,
  type ProductForm,
} from './productForm'
import { validateProductForm } from './productProblems'
import { templateTypeForIndustry } from './productTypes'

const media = [{ type: 'image', url: 'a.jpg' }] as const
const valid = (changes: Partial<ProductForm> = {}): ProductForm => ({
  ...emptyProductForm(11),
  name: 'Beef noodles',
  media: [...media],
  ...changes,
})
const portion = (name: string, price: number | string, discountPrice: number | string = '') => ({
  name,
  price,
  discountPrice,
  memberPrice: '',
})

it('reads older records, whose lists are texts and whose prices say less', () => {
  const form = productToForm({
    id: 1,
    storeId: 11,
    categoryId: null,
    name: 'Rice',
    price: 0,
    discountPrice: 0,
    tags: '["hot","new"]',
    colors: 'no list',
    images: '["a.jpg"]',
    portions: '[{"name":"Large","price":0},{"price":5}]',
  })
  expect(form).toMatchObject({ categoryId: 0, tags: ['hot', 'new'], colors: [], media, discountPrice: '' })
  expect(form.portions).toEqual([{ name: 'Large', price: 0, discountPrice: '', memberPrice: '' }])
})

it.each<[Partial<Product>, string | number]>([
  [{ price: 0, priceOnRequest: false }, 0],
  [{ price: 0 }, ''],
  [{ price: 52 }, 52],
])('a stored price of %o is edited as %o', (prices, edited) => {
  expect(productToForm({ id: 1, storeId: 11, name: 'Rice', ...prices }).price).toBe(edited)
})

it.each([
  ['١٨٫٥٠', 18.5],
  ['۱۸', 18],
  ['１８．５', 18.5],
  ['18,5', 18.5],
  ['18،50', 18.5],
  ['18.', 18],
  ['.5', 0.5],
  ['\u200e18.5\u202c', 18.5],
  ['\u200e', null],
])('a price typed as %j is sent as %s', (price, sent) => {
  const form = valid({ price, memberPrice: '١٧' })
  expect(validateProductForm(form, false)).toEqual({})
  expect(formToPayload(form, false)).toMatchObject({ price: sent, memberPrice: 17 })
})

it('saves a product as it was read', () => {
  const product = formToPayload(valid({ price: '52.5', discountPrice: '48', spicyLevel: 2 }), false)
  expect(formToPayload(productToForm({ ...product, id: 1 }), false)).toEqual(product)
})

it('sends no price for one on request, and the first priced size’s for a dish in sizes', () => {
  expect(formToPayload(valid({ name: ' Tea ' }), false)).toMatchObject({
    name: 'Tea',
    price: null,
    priceOnRequest: true,
    discountPrice: 0,
    memberPrice: 0,
  })
  const portions = [portion('Large', ''), portion(' Small ', '40', 35)]
  expect(formToPayload(valid({ templateType: 'food', price: '99', portions }), true)).toMatchObject({
    price: 40,
    priceOnRequest: false,
    discountPrice: 35,
    portions: [{ name: 'Small', price: 40, discountPrice: 35, memberPrice: 0 }],
  })
})

describe('a save of what was changed', () => {
  const base = valid({ templateType: 'food', price: 50, portions: [portion('Large', 50)] })

  it.each<[string, Partial<ProductForm>, boolean, string[], string[]]>([
    ['nothing', {}, true, [], []],
    ['the media and the name', { media: [], name: 'X' }, true, ['media', 'name'], ['media', 'name']],
    [
      'a price',
      { portions: [portion('Large', 60)] },
      true,
      ['price'],
      ['price', 'priceOnRequest', 'discountPrice', 'memberPrice', 'portions', 'templateType'],
    ],
    [
      'the type, which ends the sizes',
      { templateType: 'retail' },
      false,
      ['price', 'templateType'],
      ['price', 'priceOnRequest', 'discountPrice', 'memberPrice', 'portions', 'templateType'],
    ],
    ['the store, which stays', { storeId: 12 }, true, [], []],
  ])('names %s', (_, changes, withPortions, fields, sent) => {
    const form = { ...base, ...changes }
    expect(changedProductFields(form, withPortions, base)).toEqual(fields)
    expect(Object.keys(productPatch(form, withPortions, base))).toEqual(sent)
  })
})

describe('what keeps a product from being saved', () => {
  it.each<[string, Partial<ProductForm>, object]>([
    ['nothing', { price: '99999999.99', discountPrice: '0' }, {}],
    ['no comma between thousands', { price: '1,250', discountPrice: '١٬٠٠٠٫٥' }, {}],
    [
      'all that is missing',
      { media: [], storeId: 0, name: ' ' },
      { media: 'prod.mediaRequired', store: 'prod.storeRequired', name: 'prod.nameRequired' },
    ],
    [
      'long texts',
      { name: 'x'.repeat(101), description: ' '.repeat(2001) },
      { name: 'prod.nameRequired', description: 'prod.descriptionTooLong' },
    ],
    [
      'a discount that is none',
      { price: '50', discountPrice: '50' },
      { discountPrice: 'prod.discountInvalid' },
    ],
    ['a discount without a price', { discountPrice: '5' }, { discountPrice: 'prod.discountInvalid' }],
    ...['12.345', '-1', ' 5', '1e3', '0,500', '١٫٠٠٠', '1.000,50', '100,000,000', '100000000'].map(
      (price): [string, Partial<ProductForm>, object] => [price, { price }, { price: 'prod.priceInvalid' }],
    ),
  ])('is %s', (_, changes, problems) => {
    expect(validateProductForm(valid(changes), false)).toEqual(problems)
  })

  it('is a third decimal, unless it is the zero that dinars are written with', () => {
    const problemsOf = (price: string) => validateProductForm(valid({ price }), false)
    const invalid = { price: 'prod.priceInvalid' }
    expect(problemsOf('1.250')).toEqual(invalid)
    setCurrency('KWD')
    expect(['1.250', '1.255', '1,250'].map(problemsOf)).toEqual([{}, invalid, invalid])
    setCurrency('HKD')
  })

  it.each([
    ['a size without a name', [portion(' ', 40)], 'prod.portionRequired'],
    ['no price at all', [portion('Large', '')], 'prod.portionRequired'],
    ['a discount without a price', [portion('Large', 40), portion('Small', '', 5)], 'prod.portionRequired'],
    ['a discount that is none', [portion('Large', 40, 40)], 'prod.discountInvalid'],
    ['a price that is none', [portion('', 'x')], 'prod.priceInvalid'],
    ['nothing, where a size is left out', [portion('Large', 40), portion('Small', '')], undefined],
  ])('is %s among its sizes', (_, portions, problem) => {
    expect(validateProductForm(valid({ portions, price: 'unread' }), true).portions).toBe(problem)
  })
})

it.each([
  ['Beauty salon & cafe', 'food'],
  ['Homeware', 'furniture'],
  ['便利店', 'retail'],
  ['', 'general'],
])('guesses what a store in "%s" sells', (industry, type) => {
  expect(templateTypeForIndustry(industry)).toBe(type)
})
