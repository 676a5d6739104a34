import { expect, it } from 'vitest'
import { validateRegistration } from './validateRegistration'

const good = {
  username: ' mei ',
  password: 'noodles-1',
  confirm: 'noodles-1',
  email: ' mei@shop.hk ',
  nickname: '',
  agree: true,
}

it.each([
  [{}, {}],
  [{ username: 'm'.repeat(50), nickname: '🍜'.repeat(30) }, {}],
  [{ username: ' ' }, { username: 'login.errUsername' }],
  [{ username: 'mei@shop.hk' }, { username: 'login.errUsernameAt' }],
  [{ username: ' me ' }, { username: 'login.errUsernameLen' }],
  [{ password: 'noodles', confirm: 'other' }, { password: 'login.errPasswordRule' }],
  [{ confirm: 'noodles-2' }, { confirm: 'login.errConfirm' }],
  [{ nickname: 'm'.repeat(31) }, { nickname: 'login.errNickname' }],
  [{ nickname: 'Mei\tWong' }, { nickname: 'login.errNickname' }],
  [
    { password: '', email: 'mei@shop', agree: false },
    { password: 'login.errPassword', email: 'login.errEmail', agree: 'login.errAgree' },
  ],
])('a form with %o finds %o', (change, errors) => {
  expect(validateRegistration({ ...good, ...change })).toEqual(errors)
})
