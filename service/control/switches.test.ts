import { expect, it } from 'vitest'
import { startService } from '../testCalls'

it('answers as switched, for matching calls of one world only', async () => {
  const { call } = startService()
  const answers = async (headers = {}) => (await call('GET /media-config', undefined, '', headers)).status

  await call('POST /service/switches', { path: '/media-*', method: 'GET', answer: 'fail', times: 1 })
  expect(await answers({ 'x-world': 'other' })).toBe(200)
  expect([await answers(), await answers()]).toEqual([500, 200])

  const refusal = { code: 403, message: 'No', data: { reason: 'quota_exceeded' } }
  await call('POST /service/switches', { path: '/media-config', answer: refusal })
  expect(await call('GET /media-config')).toMatchObject({ status: 200, ...refusal })
  await call('POST /service/switches', { answer: 'off' })
  expect(await answers()).toBe(200)
})

it('lets a hanging call go on once the switch is off', async () => {
  const { call } = startService()
  await call('POST /service/switches', { path: '/**', answer: 'hang' })
  const hanging = call('GET /media-config')
  await call('POST /service/switches', { path: '/**', answer: 'off' })
  expect(await hanging).toMatchObject({ code: 0, data: { processHosts: ['127.0.0.1'] } })
})
