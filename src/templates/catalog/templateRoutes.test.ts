import { afterEach, expect, it } from 'vitest'
import {
  cameFromTemplateDetail,
  cameFromTemplateFeedback,
  markShareReturn,
  takeShareReturn,
} from './templateRoutes'

afterEach(() => history.replaceState(null, ''))

it.each([
  ['/templates/video--7?ratio=9:16', 'detail'],
  ['/settings/feedback?template=video--7', 'feedback'],
  ['/settings/feedback?template=video--8', ''],
  ['//templates/video--7', ''],
  [null, ''],
])('tells where one step back leads: %s', (back, from) => {
  history.replaceState({ back }, '')
  expect([cameFromTemplateDetail('video--7'), cameFromTemplateFeedback('video--7')]).toEqual([
    from === 'detail',
    from === 'feedback',
  ])
})

it('returns to a share sheet once', () => {
  history.replaceState({ back: '/' }, '')
  markShareReturn('video--7')
  expect([takeShareReturn('video--8'), takeShareReturn('video--7'), takeShareReturn('video--7')]).toEqual([
    false,
    true,
    false,
  ])
  expect(history.state).toMatchObject({ back: '/' })
})
