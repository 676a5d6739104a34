import { once } from 'node:events'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import { expect, it, onTestFinished } from 'vitest'
import { shopNamed } from '../testBodies'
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
  await call('POST /service/switches', { path: '/**', answer: 'hang', times: 1 })
  const hanging = call('GET /media-config')
  await call('POST /service/switches', { path: '/**', answer: 'off' })
  expect(await hanging).toMatchObject({ code: 0, data: { processHosts: ['127.0.0.1'] } })
})

it.each([
  ['unanswered', 1],
  ['late', 0],
])(
  'breaks the connection of a call that is to stay "%s", and does what it asks',
  async (answer, doneAtOnce) => {
    const { service, call, signIn } = startService()
    const { accessToken } = await signIn()
    const server = createServer(getRequestListener(service.fetch, { overrideGlobalObjects: false })).listen(0)
    onTestFinished(() => void server.close())
    const { port } = server.address() as AddressInfo
    const stores = async () =>
      (await call<{ total: number }>('GET /stores', undefined, accessToken)).data.total
    const before = await stores()

    await call('POST /service/switches', { path: '/stores', method: 'POST', answer, times: 1 })
    const headers = { Authorization: `Bearer ${accessToken}` }
    const sent = request({ port, path: '/api/v1/stores', method: 'POST', headers })
    const broken = once(sent, 'error')
    sent.end(JSON.stringify(shopNamed('Pier')))
    await broken
    expect(await stores()).toBe(before + doneAtOnce)
    await expect.poll(stores, { timeout: 3000 }).toBe(before + 1)
  },
)
