/*
 * Checks how updateProfile settles a save that failed: the profile is fetched and compared with
 * the wanted fields. The expected version takes no part in that, since the service has moved on to
 * 6 where 5 was sent.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { updateProfile } from './auth'

const conflict = new ApiError('', { code: 409, data: { reason: 'profile_conflict' } })
const lost = new ApiError('', { isTransportError: true })
beforeEach(() => signInAs(1))

it.each([
  ['whose answer got lost', lost, 'Mei Wong', 'kept'],
  ['that is sent again after its answer got lost', conflict, 'Mei Wong', 'kept'],
  ['that was changed elsewhere', conflict, 'Auntie', 'refused'],
])('a profile %s is told by what the service keeps', async (_, failure, nickname, outcome) => {
  // The save fails in every case, so the fetched nickname decides: "Mei Wong" matches and is kept,
  // "Auntie" does not and the save is refused.
  vi.spyOn(apiClient, 'put').mockRejectedValue(failure)
  const now = { id: 1, nickname, avatarUrl: '/media/mei.png', profileVersion: 6 }
  vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: now })
  const saving = updateProfile({ nickname: 'Mei Wong', expectedProfileVersion: 5 })
  await expect(
    saving.then(
      ({ data }) => data,
      () => 'refused',
    ),
  ).resolves.toEqual(outcome === 'kept' ? now : 'refused')
})
