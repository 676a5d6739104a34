import { expect, it } from 'vitest'
import { codeFrom, EMAIL_RULE, maskEmail, PASSWORD_RULE } from './credentials'

it.each([
  ['noodles1', true],
  ['née 麵 7!', true],
  ['a1'.repeat(32), true],
  ['noodle1', false],
  ['a1'.repeat(32) + 'a', false],
  ['abcdefgh', false],
  ['12345678', false],
  ['noodles\n1', false],
])('password %j: %s', (password, isGood) => {
  expect(PASSWORD_RULE.test(password)).toBe(isGood)
})

it.each([
  ['mei.wong@shop.com.hk', true],
  ['m@x.y.hk', true],
  ['mei@shop', false],
  ['mei@shop.h', false],
  ['mei wong@shop.hk', false],
  ['mei@wong@shop.hk', false],
])('e-mail %s: %s', (email, isGood) => {
  expect(EMAIL_RULE.test(email)).toBe(isGood)
})

it.each([
  ['123 456', '123456'],
  [' 123-456\n', '123456'],
  ['١٢٣٤٥٦', '123456'],
  ['۱۲۳۴۵۶', '123456'],
  ['１２３４５６', '123456'],
  ['1234567', '123456'],
  ['12', '12'],
])('reads %j as the code %s', (typed, code) => {
  expect(codeFrom(typed)).toBe(code)
})

it.each([
  [' mei@shop.hk ', 'm***@shop.hk'],
  ['@shop.hk', '***@shop.hk'],
  ['mei@', '***'],
  ['mei', '***'],
])('masks %j as %s', (email, masked) => {
  expect(maskEmail(email)).toBe(masked)
})
