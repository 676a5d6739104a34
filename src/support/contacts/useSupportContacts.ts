import { computed, onScopeDispose, ref, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { errorCode } from '@/core/http/errors'
import { buildSupportChannels, getSupportContacts, type SupportContactInfo } from './supportContacts'

/** Loads the contacts at once. No channels after "loaded" means that none is set up. */
export function useSupportContacts() {
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  const contacts = ref<SupportContactInfo>({})

  // The contacts are the same for everybody: a sign-out meanwhile does not make them late.
  let turn = 0
  onScopeDispose(() => turn++)

  async function reload(): Promise<void> {
    const mine = ++turn
    state.value = 'loading'
    const outcome = await getSupportContacts().then(
      ({ data }) => data,
      (error: unknown) => (errorCode(error) === 404 ? {} : null),
    )
    if (mine !== turn) return
    contacts.value = outcome ?? {}
    state.value = outcome ? 'loaded' : 'failed'
  }
  void reload()
  watch(comebacks, () => state.value === 'failed' && reload())

  return { state, channels: computed(() => buildSupportChannels(contacts.value)), reload }
}
