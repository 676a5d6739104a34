import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import PlaylistPlayer from '@/playback/player/PlaylistPlayer.vue'
import type { TaskPlan } from '../impact/plans'
import PreviewStep from './PreviewStep.vue'

enableAutoUnmount(afterEach)

const work = (id: number, ...types: string[]) => ({
  id,
  name: `Work ${id}`,
  assets: types.map((type, at) => ({ id: at, adId: id, type, url: `${id}-${at}`, duration: 8 })),
})
const times = { startAt: '2026-12-23T15:00:00', endAt: '2099-12-31T00:00:00Z' }
const plan: TaskPlan = { token: 'a', deviceId: 7, conflicts: [], ...times }
const lunch = { scheduleId: 1, adName: 'Lunch', startTime: times.startAt }

function preview(props: Partial<InstanceType<typeof PreviewStep>['$props']> = {}) {
  const step = mount(PreviewStep, {
    props: {
      modelValue: [work(1, 'image', 'image'), work(2, 'image', 'video'), work(3, 'video')],
      name: ' Tea ',
      seconds: { 1: 25 },
      plays: { 3: 2 },
      plan,
      mode: '',
      busy: false,
      device: { id: 7, name: 'Window', uniqueCode: 'SV', status: 'online' },
      'onUpdate:modelValue': (modelValue) => void step.setProps({ modelValue }),
      ...props,
    },
    global: { plugins: [messageCatalog], stubs: { TransitionGroup: false, PlaylistPlayer: true } },
    attachTo: document.body,
  })
  const thumbs = () => step.findAll<HTMLElement>('[aria-describedby=nt-order-hint]')
  const current = () => thumbs().findIndex((thumb) => thumb.attributes('aria-pressed') === 'true')
  const facts = () =>
    Object.fromEntries(step.findAll('dl > div').map((row) => [row.find('dt').text(), row.find('dd').text()]))
  return { step, thumbs, current, facts }
}

it('moves a work by keys, says where it went, and still shows the one that was shown', async () => {
  const { step, thumbs, current } = preview()
  await thumbs()[0]?.trigger('keydown', { key: 'ArrowLeft', altKey: true })
  await thumbs()[1]?.trigger('keydown', { key: 'ArrowRight' })
  await thumbs()[0]?.trigger('keydown', { key: 'ArrowRight', altKey: true })
  await flushPromises()
  expect(step.props('modelValue').map(({ id }) => id)).toEqual([2, 1, 3])
  expect(step.find('.sr-only[aria-live]').text()).toBe('Moved “Work 1” to position 2.')
  expect([current(), thumbs().findIndex(({ element }) => element === document.activeElement)]).toEqual([1, 1])
})

it('plays the whole list from the work that is shown', async () => {
  const { step, thumbs } = preview()
  await thumbs()[2]?.trigger('click')
  await step.find('[aria-label="Preview the full ad playlist"]').trigger('click')
  const player = step.findComponent(PlaylistPlayer)
  expect([player.props('items').length, player.props('startIndex')]).toEqual([5, 4])
})

it('tells when the task really plays, and by which rules', () => {
  expect(preview().facts()).toMatchObject({
    'Task name': 'Tea',
    'Actual playback time': '12/23/2026,\u00a015:00\u00a0→ until stopped or replaced by a later task',
    'Playback rules': '25 sec / 10 sec · Video · plays once / Video · plays 2 times',
  })
  const queued = { ...plan, conflicts: [lunch], queueStartAt: '2026-12-23T20:00:00' }
  expect(preview({ plan: queued }).facts()['Actual playback time']).toBe(
    'Confirm after choosing how to handle it',
  )
  expect(preview({ plan: queued, mode: 'queue' }).facts()).toMatchObject({
    'Actual playback time': expect.stringContaining('20:00\u00a0→'),
    'How it plays': 'Queue',
  })
})
