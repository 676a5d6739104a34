import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getProfile } from '@/core/api/auth'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore } from '@/core/stores/user'
import { sendEmailCode, setPassword, updatePassword, verifyEmailCode } from './api'
import EmailVerifySheet from './EmailVerifySheet.vue'
import PasswordSheet from './PasswordSheet.vue'

vi.mock('@/core/api/auth')
vi.mock('./api')
enableAutoUnmount(afterEach)

const done = { code: 0, message: '', data: null }
const lost = new ApiError('', { isTransportError: true })
const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)

async function type(selector: string, text: string): Promise<void> {
  const field = find<HTMLInputElement>(selector)
  if (!field) throw new Error(`${selector} is not there`)
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await flushPromises()
}
async function press(label: string): Promise<void> {
  const buttons = [...document.querySelectorAll<HTMLButtonElement>('.ui-sheet button')]
  buttons.find((button) => button.textContent?.trim() === label)?.click()
  await flushPromises()
}

beforeEach(() => {
  vi.resetAllMocks()
  signInAs(1, { username: 'mei.noodles' })
})

async function openVerify() {
  const sheet = mount(EmailVerifySheet, {
    props: {
      show: true,
      email: 'mei@shop.hk',
      'onUpdate:show': (show: boolean) => void sheet.setProps({ show }),
    },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await flushPromises()
  return sheet
}

test('a code proves the address it went to', async () => {
  vi.mocked(sendEmailCode).mockResolvedValue(done)
  vi.mocked(verifyEmailCode).mockResolvedValue(done)
  const sheet = await openVerify()
  await press('Send code')
  await type('#email-code', '12345')
  await press('Verify')
  expect(find('[role=alert]')?.textContent).toBe('Enter the 6-digit code')
  await type('#email-code', '123456')
  await press('Verify')
  expect(verifyEmailCode).toHaveBeenCalledExactlyOnceWith('123456')
  expect([useUserStore().userInfo?.emailVerified, sheet.props('show')]).toEqual([true, false])

  await sheet.setProps({ show: true })
  await press('Send code')
  expect(sendEmailCode).toHaveBeenCalledTimes(1)
})

test.each([
  ['has been sent', true],
  ['is on its way', false],
])('a new address is asked for a code of its own when one for the old %s', async (_, isSent) => {
  let answer = () => {}
  vi.mocked(sendEmailCode).mockImplementation(() => new Promise((resolve) => (answer = () => resolve(done))))
  const sheet = await openVerify()
  await press('Send code')
  if (isSent) answer()
  await flushPromises()
  await sheet.setProps({ email: 'tea@shop.hk' })
  answer()
  await flushPromises()
  expect(find('#email-code')).toBeNull()
  await press('Send code')
  expect(sendEmailCode).toHaveBeenCalledTimes(2)
})

test('a code counts whose answer got lost, as the record shows', async () => {
  vi.mocked(sendEmailCode).mockResolvedValue(done)
  vi.mocked(verifyEmailCode).mockRejectedValue(lost)
  vi.mocked(getProfile).mockResolvedValue({
    ...done,
    data: { email: 'mei@shop.hk', emailVerified: true } as never,
  })
  const sheet = await openVerify()
  await press('Send code')
  await type('#email-code', '123456')
  await press('Verify')
  expect(sheet.props('show')).toBe(false)
})

const tooSoon = { code: 429, data: { reason: 'too_frequent', retryAfterSeconds: 40 } }
test.each([
  ['was sent before the app was closed', new ApiError('Too soon.', tooSoon), 'Too soon.'],
  ['may come though the answer was lost', lost, t('common.unconfirmed')],
])('a code that %s can be typed', async (_, failure, told) => {
  vi.mocked(sendEmailCode).mockRejectedValue(failure)
  await openVerify()
  await press('Send code')
  expect(find('[role=alert]')?.textContent).toBe(told)
  await type('#email-code', '123456')
  await press('Verify')
  expect(verifyEmailCode).toHaveBeenCalledWith('123456')
})

async function openPassword(mode: 'change' | 'set') {
  const sheet = mount(PasswordSheet, {
    props: { show: true, mode, 'onUpdate:show': (show: boolean) => void sheet.setProps({ show }) },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await flushPromises()
  return sheet
}

test('a password is changed for the current one, with every problem told at its field', async () => {
  vi.mocked(updatePassword).mockRejectedValueOnce(new ApiError('Wrong password.', { code: 400, data: null }))
  vi.mocked(updatePassword).mockResolvedValue(done)
  const sheet = await openPassword('change')
  const problems: unknown[] = []
  const steps = [
    ['#password-new', 'noodles'],
    ['#password-current', 'old-noodles-1'],
    ['#password-new', 'noodles-2'],
    ['#password-confirm', 'noodles-2'],
  ] as const
  for (const [field, text] of steps) {
    await type(field, text)
    await press('Save')
    problems.push(find('[aria-invalid]')?.id ?? find('[role=alert]')?.textContent)
  }
  expect(problems).toEqual(['password-current', 'password-new', 'password-confirm', 'Wrong password.'])
  expect(await Promise.race([sheet.vm.close(), 'asks'])).toBe('asks')

  await press('Save')
  expect(updatePassword).toHaveBeenLastCalledWith('old-noodles-1', 'noodles-2')
  expect(sheet.emitted()).toMatchObject({ saved: [[]], busy: [[true], [false], [true], [false]] })
  expect(sheet.props('show')).toBe(false)
  expect(await sheet.vm.close()).toBe(true)
})

test('a first password needs no current one, and cannot be left while it is saved', async () => {
  let answer = () => {}
  vi.mocked(setPassword).mockImplementation(() => new Promise((resolve) => (answer = () => resolve(done))))
  const sheet = await openPassword('set')
  expect(find('#password-current')).toBeNull()
  await type('#password-new', 'noodles-2')
  await type('#password-confirm', 'noodles-2')
  await press('Save')
  expect(await sheet.vm.close()).toBe(false)
  signInAs(2)
  await flushPromises()
  answer()
  await flushPromises()
  expect(sheet.emitted('saved')).toBeUndefined()
})

test('a changed password whose answer got lost is not called unchanged, whatever the next try brings', async () => {
  vi.mocked(getProfile).mockResolvedValue(done as never)
  vi.mocked(updatePassword).mockRejectedValueOnce(lost)
  vi.mocked(updatePassword).mockRejectedValue(new ApiError('Wrong password.', { code: 400, data: null }))
  await openPassword('change')
  await type('#password-current', 'noodles-1')
  for (const id of ['#password-new', '#password-confirm']) await type(id, 'noodles-2')
  for (let tries = 0; tries < 2; tries++) {
    await press('Save')
    expect(find('[role=alert]')?.textContent).toMatch(/^Your new password may already be set/)
  }
})

test.each([
  ['is set, as the record shows', 'noodles-2', false],
  ['may be set in place of a newer one', 'noodles-3', true],
])('a first password whose answer got lost %s', async (_, next, isOpen) => {
  const record = (hasPassword: boolean) => ({ ...done, data: { id: 1, hasPassword } as never })
  vi.mocked(setPassword).mockRejectedValueOnce(lost)
  vi.mocked(setPassword).mockRejectedValue(new ApiError('It has one.', { code: 409, data: null }))
  vi.mocked(getProfile).mockResolvedValueOnce(record(false)).mockResolvedValue(record(true))
  const sheet = await openPassword('set')
  for (const password of ['noodles-2', next]) {
    for (const id of ['#password-new', '#password-confirm']) await type(id, password)
    await press('Save')
  }
  expect(sheet.props('show')).toBe(isOpen)
})
