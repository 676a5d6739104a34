import { beforeEach, expect, it, vi } from 'vitest'
import { askForVersion } from '@/ads/newer/versionChoice'
import { getAd, listAdVersions } from '@/core/api/ads'
import { useChosenWorks } from './useChosenWorks'
import { useVersions } from './useVersions'

vi.mock('@/core/api/ads')
vi.mock('@/ads/newer/versionChoice')

const work = (id: number) => ({ id, name: `Ad ${id}`, coverUrl: `${id}.png` })
const answer = <T>(data: T) => Promise.resolve({ code: 0, message: '', data })

/** Two works, of which somebody has corrected the first since. */
function choose() {
  const chosen = useChosenWorks()
  chosen.take([work(1), work(2)])
  chosen.form.seconds[1] = 30
  const settle = useVersions(chosen)
  return { settle, seconds: () => chosen.works.value.map(({ id }) => [id, chosen.form.seconds[id]]) }
}

beforeEach(() => {
  vi.mocked(askForVersion).mockReset()
  vi.mocked(getAd).mockImplementation((id) => answer(work(id)))
  vi.mocked(listAdVersions).mockImplementation((id) =>
    answer({ list: id === 1 ? [work(8), work(1)] : [work(id)] }),
  )
})

it.each([
  [
    'newer',
    true,
    [
      [8, 30],
      [2, 10],
    ],
  ],
  [
    'own',
    true,
    [
      [1, 30],
      [2, 10],
    ],
  ],
  [
    undefined,
    false,
    [
      [1, 30],
      [2, 10],
    ],
  ],
] as const)('a corrected work plays as the merchant decides: %s', async (decision, goesOn, works) => {
  const { settle, seconds } = choose()
  vi.mocked(askForVersion).mockResolvedValue(decision)
  expect([await settle(), seconds()]).toEqual([goesOn, works])
  // The same question comes back only as long as it is open.
  await settle()
  expect(askForVersion).toHaveBeenCalledTimes(decision ? 1 : 2)
})

it('nobody is kept from publishing where the versions cannot be read', async () => {
  vi.mocked(listAdVersions).mockRejectedValue(new Error())
  expect(await choose().settle()).toBe(true)
})
