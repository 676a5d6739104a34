import { mount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import type { Schedule } from '@/playback/schedule/schedule'
import TargetTasks from './TargetTasks.vue'
import type { TargetTask } from './useTargetTask'

const task: Schedule = { id: 4, status: 'active', adName: 'Lunch', startTime: '', endTime: '' }

it.each([
  ['runs', 0, 'Running'],
  ['gives way to a timed insert', 7, 'Paused for an insert'],
])('tells of a task that it %s', (_, suspendedById, text) => {
  const tasks = { list: ref([{ ...task, delivery: { suspendedById } }]), hasFailed: ref(false) }
  const target = { intent: ref('new'), targetId: ref(0), tasks } as unknown as TargetTask
  const props = { target, busy: false, invalid: false }
  expect(mount(TargetTasks, { props, global: { plugins: [messageCatalog] } }).text()).toContain(text)
})
