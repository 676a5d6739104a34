/*
 * Checks how `readAnswer` and `pageOf` treat data of the wrong shape: a poor page is mended, while
 * data that is no page makes the call fail.
 */
import { expect, it } from 'vitest'
import { hasId } from '@/core/records'
import { ApiError } from './errors'
import { pageOf, readAnswer } from './readAnswer'

const readRow = (value: unknown) => (hasId(value) ? value : null)
const read = (data: unknown) =>
  readAnswer(Promise.resolve({ code: 0, message: '', data }), pageOf(readRow)).then((answer) => answer.data)

// Rows without a usable id drop out, yet the total stays as told: five rows in, one left, total 5.
// `toEqual` takes NaN as equal to NaN.
it.each([
  [{}, { list: [], total: NaN }],
  [
    { list: null, total: '7' },
    { list: [], total: NaN },
  ],
  [
    { list: [null, { id: 1 }, 7, { id: 'x' }, {}], total: 5 },
    { list: [{ id: 1 }], total: 5 },
  ],
])('reads the page %j', async (data, page) => {
  expect(await read(data)).toEqual(page)
})

it.each([null, 'soon', []])('takes %j for no answer', async (data) => {
  await expect(read(data)).rejects.toBeInstanceOf(ApiError)
})
