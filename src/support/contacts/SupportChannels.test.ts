/*
 * Mounts the channel list with channels from the real builder and a mocked clipboard, then reads
 * its controls by their labels and its hint by the status role.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { copyText } from '@/core/platform/clipboard'
import SupportChannels from './SupportChannels.vue'
import { buildSupportChannels } from './supportContacts'

vi.mock('@/core/platform/clipboard', () => ({ copyText: vi.fn() }))

const open = (copyAll: boolean) =>
  mount(SupportChannels, {
    props: { channels: buildSupportChannels({ wechat: 'sovella_hk', phone: '2555 0100' }), copyAll },
    global: { plugins: [messageCatalog] },
  })
const names = (wrapper: ReturnType<typeof open>) =>
  wrapper.findAll('button, a').map((control) => control.attributes('aria-label'))

it('offers to copy what cannot be opened, or everything', () => {
  // WeChat has no link, so copying is all it offers. The phone number passes the pattern for a tel
  // link, and gets a copy button as well once `copyAll` is set.
  expect(names(open(false))).toEqual(['Copy: WeChat', 'Call: Phone'])
  expect(names(open(true))).toEqual(['Copy: WeChat', 'Copy: Phone', 'Call: Phone'])
})

it('says how to copy by hand until the next copy works', async () => {
  const channels = open(false)
  const copy = async (works: boolean) => {
    vi.mocked(copyText).mockResolvedValueOnce(works)
    await channels.get('button').trigger('click')
    await flushPromises()
    return channels.find('[role=status]').exists()
  }
  // Both copies go through one mounted list, so the second result shows that a working copy takes
  // the hint away again.
  expect(await copy(false)).toBe(true)
  expect(await copy(true)).toBe(false)
  expect(copyText).toHaveBeenLastCalledWith('sovella_hk')
})
