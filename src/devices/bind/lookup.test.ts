import { expect, test } from 'vitest'
import { deviceCodeProblem, lookupRefusal, reportedScreen } from './lookup'

test.each([
  ['A1B2-c3_4', null],
  ['a'.repeat(128), null],
  ['a'.repeat(129), 'dev.codeInvalid'],
  ['A1 B2', 'dev.codeInvalid'],
  ['https://example.com/A1B2', 'dev.codeInvalid'],
  ['', 'dev.codeRequired'],
])('reads the device ID “%s”', (code, problem) => {
  expect(deviceCodeProblem(code)?.[0] ?? null).toBe(problem)
})

test('names the store that holds a display already', () => {
  expect(lookupRefusal({ status: 'bound_to_you', storeName: 'Nathan Road' })).toEqual([
    'dev.lookupBoundToStore',
    { store: 'Nathan Road' },
  ])
  expect(lookupRefusal({ status: 'bound_to_you', storeName: '' })).toEqual(['dev.lookupBoundToYou'])
  expect([lookupRefusal({ status: 'bindable' }), lookupRefusal({})]).toEqual([null, null])
})

test('trusts a reported screen only when it is complete', () => {
  const screen = { orientation: 'landscape', screenResolution: '1920x1080' } as const
  expect(reportedScreen(screen)).toEqual({ orientation: 'landscape', resolution: '1920x1080' })
  expect(reportedScreen({ ...screen, screenResolution: '' })).toBeNull()
})
