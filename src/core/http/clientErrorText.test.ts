import { expect, it } from 'vitest'
import { clientErrorText } from './clientErrorText'
import { ApiError } from './errors'

it('says what the service says about a refusal, and nothing of its breakdowns', () => {
  expect(clientErrorText(new ApiError('Taken', { code: 409, data: null }), 'Failed')).toBe('Taken')
  expect(clientErrorText(new ApiError('Broken', { code: 500, data: null }), 'Failed')).toBe('Failed')
})
