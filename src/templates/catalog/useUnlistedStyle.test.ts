/*
 * Mounts a bare component around useUnlistedStyle, with a hand-made catalog whose image and menu
 * lists are both ready, and moves one wanted key through several values. The spy on apiClient.get
 * shows whether a key led to a request, while state and style show what came of it.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { computed, ref } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { useUnlistedStyle } from './useUnlistedStyle'
import type { TemplateCatalog } from './useTemplateCatalog'

enableAutoUnmount(afterEach)

it('asks by name for a style that the list lacks, and for no other', async () => {
  const cafe = {
    type: 'image',
    styleKey: 'mena_cafe',
    nameEnUS: 'Sand and arches',
    orientations: ['vertical'],
  }
  const rows = [{ type: 'image', styleKey: 'neutral' }, cafe]
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: rows })
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id: 1 } as UserInfo })
  const wanted = ref('image--neutral')
  const items = computed(() => [{ key: 'image--neutral' }])
  const catalog = { items, states: { image: 'ready', menu: 'ready' } } as unknown as TemplateCatalog
  let unlisted: ReturnType<typeof useUnlistedStyle> | undefined
  mount({ setup: () => ((unlisted = useUnlistedStyle(catalog, () => wanted.value)), () => null) })
  const found = async (key: string) => {
    wanted.value = key
    await flushPromises()
    return [unlisted?.state.value, unlisted?.style.value?.name]
  }
  expect([await found('image--neutral'), await found('video--7')]).toEqual([
    ['missing', undefined],
    ['missing', undefined],
  ])
  // The first key is in the list and 'video--7' has neither the image nor the menu prefix, so both
  // become an empty key and nothing is requested.
  expect(get).not.toHaveBeenCalled()
  expect(await found('image--mena_cafe')).toEqual(['ready', 'Sand and arches'])
  expect(get.mock.lastCall?.[1]).toMatchObject({ params: { type: 'image', includeStyleKey: 'mena_cafe' } })
  // The mock gives the same two rows whatever is asked. This key is missing because readStyle
  // drops rows whose styleKey is not 'gone'.
  expect(await found('image--gone')).toEqual(['missing', undefined])
})
