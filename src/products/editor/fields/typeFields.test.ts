import { expect, it } from 'vitest'
import { t } from '@/core/messages/catalog'
import { loadOptionWords, optionWords } from './optionWords'
import { fieldsOfType, toggleOption, withColor } from './typeFields'

it.each([
  ['is there in other words', ['偏咸', '麻辣'], ['麻辣']],
  ['is there twice', ['Salty', 'older', 'مالح'], ['older']],
  ['is not there', ['older'], ['older', 'Salty']],
])('a press on an option that %s', async (_, chosen, expected) => {
  await loadOptionWords()
  const words = optionWords('tasteOptions', 'salty')
  expect(toggleOption(chosen, words, t('product.tasteOptions.salty'))).toEqual(expected)
})

it('takes a colour once, without the blanks around it', () => {
  expect([' Red ', 'Red', 'red', '  '].reduce(withColor, [])).toEqual(['Red', 'red'])
})

it.each([
  ['clothing', ['brand', 'material', 'style'], ['sizes', 'seasons'], true],
  ['beauty', ['brand', 'capacity', 'usage'], ['skinTypes'], undefined],
  ['service', undefined, undefined, undefined],
  ['constructor', undefined, undefined, undefined],
])('a product of type "%s" tells what belongs to it', (type, details, options, hasSpecifications) => {
  const fields = fieldsOfType(type)
  expect([fields.details, fields.options?.map(({ field }) => field), fields.hasSpecifications]).toEqual([
    details,
    options,
    hasSpecifications,
  ])
})
