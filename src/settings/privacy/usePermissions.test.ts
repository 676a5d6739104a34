import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { readPermission } from './permissions'
import { usePermissions } from './usePermissions'

vi.mock('@/core/platform/appSettings', () => ({ openAppSettings: () => Promise.resolve(true) }))
vi.mock('./permissions', async (original) => ({
  ...(await original<object>()),
  readPermission: vi.fn(() => Promise.resolve('granted')),
}))

test('permissions are read again once after a visit to the system settings', async () => {
  signInAs(1)
  let permissions: ReturnType<typeof usePermissions> | undefined
  const page = mount({ setup: () => ((permissions = usePermissions()), () => null) })
  await flushPromises()
  expect(readPermission).toHaveBeenCalledTimes(2)

  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  comeBack()
  expect(readPermission).toHaveBeenCalledTimes(2)
  await permissions?.openSystemSettings()
  comeBack()
  comeBack()
  expect(readPermission).toHaveBeenCalledTimes(4)
  page.unmount()
})
