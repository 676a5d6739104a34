import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { latestWins } from './latestWins'

it('drops a load for a newer one, another user or a closed screen', () => {
  const screen = effectScope()
  const begin = screen.run(latestWins)
  if (!begin) throw new Error('no screen')
  const older = begin()
  const newer = begin()
  expect([older(), newer()]).toEqual([false, true])
  signInAs(2)
  expect(newer()).toBe(false)
  const last = begin()
  screen.stop()
  expect(last()).toBe(false)
})
