import { expect, it } from 'vitest'
import { startService } from '../testCalls'

it('keeps a merchant’s decision about AI processing for the notice it was made on', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn('new.owner', 'sovella-demo-2')
  const status = () =>
    call<{ version: string; state: string }>('GET /legal/ai-consent', undefined, accessToken)
  const { version, state } = (await status()).data
  expect(state).toBe('none')

  const decision = {
    version,
    choice: 'accepted',
    decidedAt: '2026-12-01T10:00:00Z',
    locale: 'en-US',
    platform: 'web',
  }
  await call('POST /legal/ai-consent', decision, accessToken)
  expect((await status()).data).toMatchObject({ state: 'accepted', decision: { choice: 'accepted' } })

  await call('POST /service/switches', { feature: 'aiConsentVersion', value: 'newer' })
  expect((await status()).data).toMatchObject({ version: 'newer', state: 'outdated' })
  expect(await call('POST /legal/ai-consent', decision, accessToken)).toMatchObject({
    code: 400,
    data: { reason: 'ai_consent_outdated', version: 'newer' },
  })
})
