import { beforeEach, expect, it } from 'vitest'
import type { FeedbackTicket } from '@/support/api'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})
const call = <T>(request: string, body?: object) => phone.call<T>(request, body, token)

const app = { page: '/settings', appVersion: '1.12.0', platform: 'app', locale: 'en-US' }
const issue = { ...app, requestId: 'f1', category: 'usage', content: 'Larger letters' }
const report = { ...issue, category: 'ai_report', content: '', reportReason: 'hate' }

it('keeps a merchant’s feedback once, however often it is sent', async () => {
  const send = () => call<{ id: number }>('POST /feedback', { ...issue, templateKey: 'image--festive' })
  const { id } = (await send()).data
  expect((await send()).data.id).toBe(id)
  const { list } = (await call<{ list: FeedbackTicket[] }>('GET /feedback/mine')).data
  expect(list[0]).toMatchObject({ id, content: 'Larger letters', templateName: 'Red and gold' })
  expect(list[1]?.id).not.toBe(id)
})

it.each([
  ['no reason', { ...report, reportSubject: 'ad:101' }, 0],
  ['no reason', { ...issue, category: 'billing', orderNo: 'SO-7' }, 0],
  ['invalid_field', { ...issue, orderNo: 'SO-7' }, 400],
  ['invalid_field', { ...issue, category: 'billing', orderNo: 'SO 7' }, 400],
  ['invalid_field', { ...issue, content: 'Hi' }, 400],
  ['template_unavailable', { ...issue, templateKey: 'layout--999' }, 400],
  ['report_unavailable', { ...report, reportSubject: 'character:999' }, 400],
  ['invalid_report_reason', { ...report, reportReason: undefined }, 400],
  ['report_subject_too_long', { ...report, reportSubjectText: 'x'.repeat(201) }, 400],
  ['report_note_too_long', { ...report, content: 'x'.repeat(2001) }, 400],
])('answers with "%s" to %j', async (reason, feedback, code) => {
  const { data, ...answer } = await call<{ reason?: string }>('POST /feedback', feedback)
  expect([answer.code, data.reason ?? 'no reason']).toEqual([code, reason])
})
