/*
 * Pins which error code a technical text gets, above all where several rules match or none does:
 * "HTTP 401 after timeout" fits both the sign-in and the timeout rule, and the earlier one
 * decides.
 */
import { expect, it } from 'vitest'
import { classifyAiError } from './aiErrors'

it.each([
  ['HTTP 401 after timeout', 'E_AUTH'],
  ['RATE-LIMIT reached', 'E_RATE_LIMIT'],
  ['余额已经不足', 'E_ACCOUNT_OVERDUE'],
  ['task 15203 broke', 'E_UPSTREAM_5XX'],
  ['r2v: this model does not support it', 'E_R2V_UNSUPPORTED'],
  ['this model does not support it', 'E_MODEL_INCOMPAT'],
  ['the image may contain a real person', 'E_FACE_NOT_ALLOWED'],
  ['content blocked by policy', 'E_CONTENT_SAFETY'],
  ['No images generated', 'E_NO_IMAGE'],
  ['input exceeds the max number of tokens', 'E_TOKEN_LIMIT'],
  ['model\nnot known, support it', 'E_GENERIC'],
  ['something else', 'E_GENERIC'],
])('%s is %s', (text, code) => {
  // The added spaces show that `technical` comes back trimmed.
  expect(classifyAiError(` ${text} `)).toMatchObject({ code, technical: text })
})

it('says what to do when nothing is known', () => {
  expect(classifyAiError('  ')).toEqual({
    code: 'E_UNKNOWN',
    friendly: 'Unknown error',
    hint: 'Please retry; if it persists, contact the developer',
  })
})
