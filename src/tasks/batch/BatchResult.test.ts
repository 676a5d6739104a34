import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { messageCatalog, t } from '@/core/messages/catalog'
import BatchResult from './BatchResult.vue'
import type { BatchDisplays } from './useBatchDisplays'

it.each([
  ['submitted', ['batch.resultSubmittedHint']],
  ['reviewing', ['batch.resultReviewingHint']],
  ['rejected', []],
])('says what comes next for a batch that is %s', (state, hints) => {
  const batch = { batchId: 'a', state, targets: [] }
  const result = mount(BatchResult, {
    props: { batch, displays: {} as BatchDisplays },
    global: { plugins: [messageCatalog] },
  })
  expect(result.findAll('p').map((line) => line.text())).toEqual(hints.map((key) => t(key)))
})
