import { expect, it } from 'vitest'
import { wifiCredentials, wifiFormProblem } from './wifiForm'

const listed = { ssidInput: 'Shop', securityChoice: 'WPA2', manualNetwork: false, passwordInput: '' } as const
const typed = { ...listed, manualNetwork: true, passwordInput: 'noodles88' }

it.each([
  ['a name of blanks', { ...typed, ssidInput: '  ' }, 'net.ssidRequired'],
  ['33 bytes', { ...typed, ssidInput: '麵'.repeat(11) }, 'net.ssidInvalid'],
  ['30 bytes', { ...typed, ssidInput: '麵'.repeat(10) }, ''],
  ['no password', listed, 'net.passwordRequired'],
  ['7 characters for WPA2', { ...listed, passwordInput: '1234567' }, 'net.passwordInvalid'],
  ['a key of 64 digits for WPA2', { ...listed, passwordInput: 'aF'.repeat(32) }, ''],
  [
    '64 characters for WPA3',
    { ...listed, securityChoice: 'WPA3', passwordInput: 'x'.repeat(64) },
    'net.passwordInvalidWpa3',
  ],
  ['an open network', { ...listed, securityChoice: 'OPEN' }, ''],
] as const)('judges %s', (_, form, problem) => {
  expect(wifiFormProblem(wifiCredentials(form))).toBe(problem)
})

it.each([
  [
    { ...typed, ssidInput: 'Shop ' },
    { ssid: 'Shop ', security: 'WPA2', password: 'noodles88', hidden: true },
  ],
  [
    { ...typed, passwordInput: 'abc' },
    { ssid: 'Shop', security: 'WPA3', password: 'abc', hidden: true },
  ],
  [
    { ...typed, securityChoice: 'OPEN' as const },
    { ssid: 'Shop', security: 'OPEN', hidden: true },
  ],
])('sends %o as the display needs it', (form, credentials) => {
  expect(wifiCredentials(form)).toEqual(credentials)
})
