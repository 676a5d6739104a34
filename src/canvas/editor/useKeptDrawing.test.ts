/*
 * Signs a user in, keeps a drawing made on a blank canvas, then leaves the account in one of two
 * ways and looks at which drawings that user still has. The canvas lives in an effect scope of its
 * own, whose end makes the composable keep once more, so the result covers that late write as
 * well.
 */
import { effectScope, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { createBlankCanvasDoc } from '@/ads/canvas/newCanvasDoc'
import type { Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore } from '@/core/stores/user'
import { drawingRecord, keptDrawings } from './keptDrawing'
import { blankWork } from './openedWork'
import { useCanvas } from './useCanvas'
import { useKeptDrawing } from './useKeptDrawing'
import { useWorkDetails } from './useWorkDetails'

const from = { adId: 0, templateId: 5, versionCount: 0 }

it.each([
  ['outlives a sign-out, with its store', () => useUserStore().logout(), [6]],
  ['goes with a deleted account', () => useUserStore().logoutAfterDeletion(), []],
])('what was drawn %s', async (_, leave, storeIds) => {
  signInAs(9)
  useContextStore().upsertStore({ id: 6, name: 'Harbour' } as Store, true)
  const page = effectScope()
  page.run(() => {
    const canvas = useCanvas(createBlankCanvasDoc())
    // Without a controller keep() returns at once, and keepAll() calls nothing on it but settle().
    canvas.controller.value = { settle() {} } as never
    const opened = { work: blankWork(), from, drawingId: 'd1' }
    useKeptDrawing(opened, canvas, useWorkDetails(blankWork()), () => true).keepAll()
  })
  expect(drawingRecord(9, 'd1').read()).toMatchObject({ ...from, storeId: 6 })
  leave()
  await nextTick()
  // This keeps again after leaving: details without a store fall back on the record's 6, and
  // without a record a departed user writes nothing.
  page.stop()
  expect(keptDrawings(9).map(({ storeId }) => storeId)).toEqual(storeIds)
})
