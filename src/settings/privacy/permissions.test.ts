import { afterEach, expect, test, vi } from 'vitest'
import { cameraPermission } from '@/core/platform/camera'
import { isNativePlatform } from '@/core/platform/platform'
import { permissionLabel, permissionNotes, readPermission } from './permissions'

vi.mock('@/core/platform/camera', () => ({ cameraPermission: vi.fn() }))
vi.mock('@/core/platform/platform', { spy: true })
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['limited', 'Allowed'],
  ['prompt-with-rationale', 'Ask when needed'],
  ['denied', 'Denied'],
  ['new in next year’s phones', 'Check in system settings'],
])('a phone whose camera permission is "%s" says "%s"', async (answer, label) => {
  vi.mocked(isNativePlatform).mockReturnValue(true)
  vi.mocked(cameraPermission).mockResolvedValue(answer as 'limited')
  expect(permissionLabel(await readPermission('camera'))).toBe(label)
})

test('a browser that tells no permissions is not taken for a refusal', async () => {
  vi.mocked(isNativePlatform).mockReturnValue(false)
  vi.stubGlobal('navigator', {})
  const microphone = await readPermission('microphone')
  expect(permissionLabel(microphone)).toBe('Unable to read')
  const [report] = permissionNotes('microphone', { camera: 'granted', microphone })
  expect(report).toBe('This browser reports: Unable to read.')
})
