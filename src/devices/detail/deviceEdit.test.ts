/*
 * Pins how typed fields are merged with a newer record of the same display, and what is then sent.
 * The cases build on one record, door, and a renamed and moved copy of it.
 */
import { expect, it } from 'vitest'
import type { Device } from '@/core/api/devices'
import { deviceEditOf, fieldsOf, followDevice, isEdited, type DeviceFields } from './deviceEdit'

const door: Device = { id: 1, uniqueCode: 'A', status: 'online', name: 'Door', placement: 'Left' }
const elsewhere: Device = { ...door, name: 'Entrance', placement: 'Right' }
/**
 * Starts from what the form shows for door, so only the given changes count as touched.
 */
const typed = (changes: Partial<DeviceFields>): DeviceFields => ({ ...fieldsOf(door), ...changes })

it.each<[string, Partial<DeviceFields>, Device, Partial<DeviceFields>]>([
  ['fills untouched fields', {}, elsewhere, { name: 'Entrance', placement: 'Right' }],
  [
    'keeps what is typed beside it',
    { placement: 'Till' },
    elsewhere,
    { name: 'Entrance', placement: 'Till' },
  ],
  ['leaves a blank at the end of a word alone', { name: 'Door ' }, door, { name: 'Door ' }],
  ['keeps an emptied field empty', { name: '' }, elsewhere, { name: '', placement: 'Right' }],
  ['keeps a choice of orientation', { orientation: 'portrait' }, elsewhere, { orientation: 'portrait' }],
  [
    'drops the choice once somebody has made it',
    { orientation: 'portrait' },
    { ...door, orientation: 'landscape' },
    { orientation: null },
  ],
])('a newer record %s', (_, input, newer, expected) => {
  // Door is the record the form was filled from. With Till typed as placement, the newer name
  // Entrance comes in but its placement Right does not.
  expect(followDevice(typed(input), door, newer)).toMatchObject(expected)
})

it('sends trimmed texts, and an orientation only when one was chosen', () => {
  expect(deviceEditOf(typed({ name: ' Till ' }))).toEqual({ name: 'Till', placement: 'Left' })
  expect(deviceEditOf(typed({ orientation: 'portrait' })).orientation).toBe('portrait')
  // Blanks around Door are trimmed before comparing and so are no edit, whereas emptying Left is
  // one.
  expect([{ name: ' Door ' }, { placement: '' }].map((changes) => isEdited(typed(changes), door))).toEqual([
    false,
    true,
  ])
})
