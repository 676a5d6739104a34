import { expect, it } from 'vitest'
import type { Character, CharacterLibrary } from '@/core/api/characters'
import { startService } from '../testCalls'

const withdrawn = { source: 'official', id: 7 }

it('lets a merchant choose a character that can be used, until it is deleted', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string, body?: object) => phone.call<T>(request, body, accessToken)
  const chosen = async () => (await call<CharacterLibrary>('GET /characters')).data
  const url = 'https://media.example.com/cook.png'

  const { id } = (await call<Character>('POST /favorite-characters', { url, name: 'Cook' })).data
  await call('PUT /characters/default', { source: 'personal', id })
  expect(await chosen()).toMatchObject({ default: { name: 'Cook' }, defaultSource: 'merchant' })
  await call(`DELETE /favorite-characters/${id}`)
  expect(await chosen()).toMatchObject({ default: { source: 'official' }, defaultSource: 'platform' })

  expect(await call('PUT /characters/default', withdrawn)).toMatchObject({ code: 404 })
  const refs = [withdrawn, { source: 'official', id: 1 }]
  expect((await call('POST /characters/check', { refs, urls: [url] })).data).toEqual({
    unavailableRefs: [withdrawn],
    unavailableUrls: [url],
  })
})
