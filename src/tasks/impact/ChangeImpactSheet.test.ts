import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import ChangeImpactSheet from './ChangeImpactSheet.vue'
import type { ImpactView } from './impactView'

const events = vi.hoisted(() => [] as { name: string }[])
vi.mock('@/playback/api', () => ({
  sendTaskChangeEvents: async (batch: { name: string }[]) => void events.push(...batch),
}))

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  events.length = 0
})
afterEach(() => vi.useRealTimers())

const view: ImpactView = {
  mode: 'replace',
  title: 'Tea',
  rows: [],
  devices: [],
  changes: [],
  unaffected: 2,
  ending: '',
  notes: [],
  confirmLabel: 'Confirm replacement',
  danger: true,
  version: '8f3a · 61c2',
}

async function open(props: Partial<InstanceType<typeof ChangeImpactSheet>['$props']> = {}) {
  const sheet = mount(ChangeImpactSheet, {
    props: {
      show: false,
      view,
      kind: 'task',
      'onUpdate:show': (show) => void sheet.setProps({ show }),
      ...props,
    },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await sheet.setProps({ show: true })
  const press = async (name: string) => {
    const buttons = [...document.querySelectorAll<HTMLButtonElement>('.ui-sheet button')]
    buttons.find((button) => (button.ariaLabel ?? button.textContent?.trim()) === name)?.click()
    await flushPromises()
  }
  const seen = () => {
    vi.runAllTimers()
    return events.map(({ name }) => name)
  }
  return { sheet, press, seen }
}

it('counts each look, the way back and the confirmation', async () => {
  const { sheet, press, seen } = await open()
  await sheet.setProps({ view: { ...view } })
  await press('Back to edit')
  await sheet.setProps({ show: true })
  await press('Confirm replacement')
  expect(sheet.emitted('confirm')).toHaveLength(1)
  expect(seen()).toEqual([
    'impact_preview_viewed',
    'impact_returned_to_edit',
    'impact_preview_viewed',
    'change_confirmed',
  ])
  expect(events[0]).toEqual({
    name: 'impact_preview_viewed',
    kind: 'task',
    mode: 'replace',
    previewVersion: '8f3a-61c2',
  })
})

it('stays open while the change is being sent', async () => {
  const { sheet, press, seen } = await open({ submitting: true })
  await press('Close')
  await press('Back to edit')
  expect([sheet.props('show'), seen()]).toEqual([true, ['impact_preview_viewed']])
})

it('confirms a restore without counting it as a new change', async () => {
  const { sheet, press, seen } = await open({ view: { ...view, mode: 'restore' } })
  await press('Confirm replacement')
  expect([sheet.emitted('confirm')?.length, seen()]).toEqual([1, ['restore_previewed']])
})
