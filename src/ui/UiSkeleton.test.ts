import { nextTick } from 'vue'
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { arrivalOf } from './gestures/arrivals'
import UiSkeleton from './UiSkeleton.vue'

it('gives way to what nobody has seen yet', async () => {
  const page = mount({
    components: { UiSkeleton },
    props: { isRead: Boolean },
    template: `<main><button v-if="isRead">Stop</button><UiSkeleton v-else :shapes="['rows']" text="" /></main>`,
  })
  const before = performance.now()
  await page.setProps({ isRead: true })
  await nextTick()
  expect(arrivalOf(page.get('button').element)).toBeGreaterThanOrEqual(before)
})
