import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { followOtherTabs } from './followOtherTabs'

it('asks whether the session still holds once somebody signs out in another tab', () => {
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: null })
  const scope = effectScope()
  scope.run(followOtherTabs)
  const change = (key: string, newValue: string | null) =>
    window.dispatchEvent(new StorageEvent('storage', { key, newValue }))

  change('access_token', 'renewed')
  change('tarvo-context:1', null)
  expect(get).not.toHaveBeenCalled()
  change('access_token', null)
  expect(get).toHaveBeenCalledOnce()

  scope.stop()
  change('access_token', null)
  expect(get).toHaveBeenCalledOnce()
})
