import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { createCreationItem } from '../../engine/draft/creationItem'
import TemplateProducts from './TemplateProducts.vue'

it('builds only the products that are near, and removes whole categories', async () => {
  const items = Array.from({ length: 180 }, (_, place) => {
    const category = place < 3 ? 'Noodles' : 'Drinks'
    return { ...createCreationItem(), key: `${place}`, productId: place + 1, name: `Dish ${place}`, category }
  })
  const products = mount(TemplateProducts, {
    props: { items, locked: false, currency: 'HKD', unavailable: [] },
    global: { plugins: [messageCatalog] },
  })
  expect(products.findAll('.product').length).toBeLessThan(30)
  expect(products.findAll('h4').map((heading) => heading.text())).toEqual(['Noodles · 3', 'Drinks · 177'])
  await products.find('.group button').trigger('click')
  expect(products.emitted('remove')).toEqual([[[1, 2, 3]]])
})
