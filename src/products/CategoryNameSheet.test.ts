/*
 * Submits the category sheet with a save that fails with code 404 and checks the message shown: a
 * new category blames the store, a renamed one the category.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import CategoryNameSheet from './CategoryNameSheet.vue'

it.each([
  ['the store of a new category', null, 'prod.storeUnavailable'],
  ['a category that gets another name', { id: 5, storeId: 11, name: 'Soups' }, 'prod.categorySaveFailed'],
])('says when %s has been deleted', async (_, category, told) => {
  const save = () => Promise.reject(new ApiError('', { code: 404 }))
  const props = { title: '', saveText: '', categories: [], category, save }
  const sheet = mount(CategoryNameSheet, {
    props: { ...props, show: false },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await sheet.setProps({ show: true })
  const field = document.querySelector('input')
  if (field) field.value = 'Drinks'
  // Setting `value` from a script fires no event, so the sheet learns of the text only through
  // this one.
  field?.dispatchEvent(new Event('input'))
  field?.form?.dispatchEvent(new Event('submit'))
  await flushPromises()
  expect(document.querySelector('[role=alert]')?.textContent).toBe(t(told))
  // The sheet is attached to the body, so without this the next case's `document.querySelector`
  // could find the old field.
  sheet.unmount()
})
