/*
 * Gives join choices that readChoice has to turn down before any attempt begins.
 */
import { expect, it } from 'vitest'
import { createWifi } from './wifi'

// In order: no security, a kind without a password rule, six characters where WPA2 needs eight, a
// password for an open network, 33 bytes of name, and hidden as false instead of left out.
it.each([
  { ssid: 'MeiNoodles', password: 'wonton-2026' },
  { ssid: 'MeiNoodles', password: 'wonton-2026', security: 'WEP' },
  { ssid: 'MeiNoodles', password: 'wonton', security: 'WPA2' },
  { ssid: 'MeiNoodles-Guest', password: 'wonton-2026', security: 'OPEN' },
  { ssid: '麵'.repeat(11), security: 'OPEN' },
  { ssid: 'MeiNoodles-Guest', security: 'OPEN', hidden: false },
])('does not try to join a network that is named like %o', async (network) => {
  const wifi = createWifi({
    memory: { ssid: '', savedSsid: '', autoReconnect: true, changes: [] },
    surroundings: { pace: 0, nextRefusal: '' },
    isHeard: () => true,
    report: async () => {},
    onChange: () => {},
  })
  await expect(wifi.join('a1', network, () => {})).rejects.toMatchObject({ code: 'bad_args' })
})
