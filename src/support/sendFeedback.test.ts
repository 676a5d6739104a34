import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import type { FeedbackSubmission } from './api'
import { sendFeedback, type FeedbackWords } from './sendFeedback'

const noAnswer = new ApiError('', { isTransportError: true })
const unknownCategory = new ApiError('Bad request', { code: 400, data: {} })

let sent: FeedbackSubmission[]
let answers: ApiError[]
beforeEach(() => {
  sent = []
  answers = []
  vi.spyOn(apiClient, 'post').mockImplementation(async (_, body) => {
    sent.push(body as FeedbackSubmission)
    const answer = answers.shift()
    if (answer) throw answer
    return { code: 0, message: '', data: { id: 7, createdAt: '2026-12-24T10:00:00Z' } } as never
  })
})

const refund: FeedbackWords = { category: 'billing', content: 'Paid twice', orderNo: 'SV-1' }
const plainWords: FeedbackWords = { category: 'other', content: 'Order number: SV-1\nPaid twice' }
const send = (words = refund, page = '/billing/orders/1') =>
  sendFeedback({ about: 'app', words, page, plainWords })

it('sends the same words as the same feedback until it is answered', async () => {
  answers = [noAnswer]
  await expect(send()).rejects.toBe(noAnswer)
  expect(await send(refund, '/home')).toEqual({ id: 7, createdAt: '2026-12-24T10:00:00Z' })
  await send()
  expect(sent[1]).toEqual(sent[0])
  expect(sent[2]?.requestId).not.toBe(sent[0]?.requestId)
})

it('sends changed words at once, as feedback of their own', async () => {
  answers = [noAnswer]
  await expect(send()).rejects.toBe(noAnswer)
  await send({ ...refund, content: 'Paid three times' })
  expect(sent.map(({ content }) => content)).toEqual(['Paid twice', 'Paid three times'])
  expect(sent[1]?.requestId).not.toBe(sent[0]?.requestId)
})

it('says it in plain words to a service that does not know the category, under the same id', async () => {
  answers = [unknownCategory, noAnswer, unknownCategory]
  await expect(send()).rejects.toBe(noAnswer)
  await send()
  expect(sent.map(({ category }) => category)).toEqual(['billing', 'other', 'billing', 'other'])
  expect(new Set(sent.map(({ requestId }) => requestId)).size).toBe(1)
  expect(sent[3]).not.toHaveProperty('orderNo')
})

it('says nothing more in the name of whoever signed in meanwhile', async () => {
  signInAs(1)
  answers = [unknownCategory]
  const sending = send()
  signInAs(2)
  await expect(sending).rejects.toBe(unknownCategory)
  expect(sent).toHaveLength(1)
})
