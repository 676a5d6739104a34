import { effectScope, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { forEachUser } from './forEachUser'

it('loads for who is signed in and who comes next, and for nobody in between', async () => {
  const user = signInAs(1)
  const loadedFor: unknown[] = []
  const screen = effectScope()
  screen.run(() => forEachUser(() => loadedFor.push(user.userInfo?.id)))
  user.logout()
  await nextTick()
  signInAs(2)
  await nextTick()
  screen.stop()
  expect(loadedFor).toEqual([1, 2])
})
