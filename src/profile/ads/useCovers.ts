import { onScopeDispose, shallowRef, watch, type ShallowRef } from 'vue'
import { comebacks } from '@/core/async/comebacks'

const PAUSE = 200

export interface Covers {
  /** Width over height of the pictures that are shaped otherwise than their ads said. */
  ratios: Readonly<ShallowRef<ReadonlyMap<string, number>>>
  failed: Readonly<ShallowRef<ReadonlySet<string>>>
  reshape: (cover: string, ratio: number) => void
  lost: (cover: string) => void
}

/**
 * What the pictures of a gallery turn out to be. A new shape may move every tile after it, so those that arrive
 * shortly after each other are taken over in one step. A picture that was lost is tried again when things may be well.
 */
export function useCovers(): Covers {
  const ratios = shallowRef<ReadonlyMap<string, number>>(new Map())
  const failed = shallowRef<ReadonlySet<string>>(new Set())
  let arrived: [string, number][] = []
  let timer: ReturnType<typeof setTimeout> | undefined

  function takeOver(): void {
    timer = undefined
    ratios.value = new Map([...ratios.value, ...arrived])
    arrived = []
  }
  onScopeDispose(() => clearTimeout(timer))
  watch(comebacks, () => (failed.value = new Set()))

  return {
    ratios,
    failed,
    reshape(cover, ratio) {
      arrived.push([cover, ratio])
      timer ??= setTimeout(takeOver, PAUSE)
    },
    lost(cover) {
      failed.value = new Set([...failed.value, cover])
    },
  }
}
