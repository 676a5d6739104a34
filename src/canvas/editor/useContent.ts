/*
 * Carries out what the merchant adds to a canvas and then moves the page on, by choosing a panel
 * and a layer. Changes go through the controller, while `doc` and `selectedId` are read to decide
 * whether and where something fits. An upload takes time, so room, the layer to replace and the
 * merchant's whereabouts are looked at again when it ends. The panel is the page's own ref, shared
 * with whoever else opens or closes it.
 */
import { ref, type Ref } from 'vue'
import { showToast } from 'vant'
import { EDITOR_LAYER_LIMIT, type CanvasLayer } from '@/ads/canvas/canvasDoc'
import { createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { clientErrorText } from '@/core/http/clientErrorText'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { joinedSentences } from '@/core/text/joined'
import type { Product } from '@/products/productRecord'
import type { CanvasPanelKind, PicturePurpose } from '../panels/canvasPanel'
import { layerInSlot, type TextSlot } from '../panels/textSlot'
import { insertProducts } from './productInsertion'
import type { Canvas } from './useCanvas'

const isTyping = () => document.activeElement?.matches('input, textarea') === true
const limitText = () => t('canvasEd.layerLimit', { n: EDITOR_LAYER_LIMIT })

/** Puts new pictures, texts and products on the canvas. */
export function useContent({ controller, doc, selectedId }: Canvas, panel: Ref<CanvasPanelKind | ''>) {
  // Asked after the waits in `addPicture`: once it says no, a late answer neither changes the
  // canvas nor shows a toast.
  const isHere = latestWins()()
  const isUploading = ref(false)

  // Tells the merchant itself when the canvas is full, so callers simply stop.
  function hasRoom(): boolean {
    if (doc.value.layers.length < EDITOR_LAYER_LIMIT) return true
    showToast(limitText())
    return false
  }

  /** `chosenId`: the layer that was chosen when the merchant went for a picture. */
  async function addPicture(file: File, purpose: PicturePurpose, chosenId: string | null): Promise<void> {
    // One upload at a time. Only "add" is sure to need a new layer, so the other purposes are not
    // turned away on a full canvas.
    if (isUploading.value || (purpose === 'add' && !hasRoom())) return
    isUploading.value = true
    // Remembered to tell later whether the merchant has moved on; a panel closed in the meantime
    // doesn't count as moving on.
    const from = panel.value
    try {
      const prepared = await prepareImageFile(file)
      if (!prepared.ok) return void (isHere() && showToast(t(imageProblemKey(prepared.problem))))
      const { data } = await uploadImage(prepared.file, { silent: true })
      if (!isHere()) return
      // Placed before the check below, so the picture is on the canvas even if the panel and the
      // selection are then left alone.
      const added = place(data.url, purpose, chosenId)
      // Whoever has turned to something else meanwhile stays there.
      if (selectedId.value !== chosenId || ![from, ''].includes(panel.value) || isTyping()) return
      if (purpose === 'background') return showBackground()
      panel.value = ''
      // A replaced picture adds no layer, so the selection stays on the one that was chosen.
      if (added) controller.value?.selectLayer(added.id)
    } catch (error) {
      if (isHere()) showToast(clientErrorText(error, t('canvasEd.uploadFailed')))
    } finally {
      isUploading.value = false
    }
  }

  /** The new layer, unless the picture takes the place of another one. */
  function place(src: string, purpose: PicturePurpose, replacedId: string | null): CanvasLayer | null {
    // The chosen layer may have been deleted during the upload. The picture then comes in as a new
    // layer instead of being lost.
    const isReplacing = purpose === 'replace' && doc.value.layers.some(({ id }) => id === replacedId)
    const isNew = purpose !== 'background' && !isReplacing
    // Checked again because layers may have been added since the upload began, and a replacement
    // that became a new layer was not checked before.
    if (isNew && !hasRoom()) return null
    const added = isNew ? createImageLayer(doc.value, src, 'decor') : null
    // Built from the document that is handed in, not from `doc`, so what the controller holds at
    // that moment is kept.
    controller.value?.takeIn((now) => {
      const { backgroundImage, layers } = now
      if (added) return { ...now, layers: [...layers, added] }
      // The order matters: a background with an opacity of 0.5 keeps it, a canvas without one gets
      // the defaults, and the new `src` wins over the old.
      if (!isReplacing)
        return { ...now, backgroundImage: { fit: 'cover', opacity: 1, ...backgroundImage, src } }
      // Zoom and pan were set for the old picture, so they start over; the layer's other fields
      // stay.
      const picture = { src, zoom: 1, panX: 50, panY: 50 }
      return {
        ...now,
        layers: layers.map((layer) => (layer.id === replacedId ? { ...layer, ...picture } : layer)),
      }
    })
    return added
  }

  function showBackground(): void {
    panel.value = 'background'
    showToast(t('canvasEd.setAsBgDone'))
  }

  function addText(role: TextSlot | 'decor', text: string): void {
    if (!hasRoom()) return
    controller.value?.addLayer(createTextLayer(doc.value, role, text))
    panel.value = 'text'
  }

  return {
    isUploading,
    addPicture,
    addFreeText: () => addText('decor', t('canvasEd.defaultText')),

    editSlot(slot: TextSlot): void {
      // Only an empty slot gets a new text. One that is locked is neither selected nor doubled.
      const layer = layerInSlot(doc.value, slot)
      if (!layer) return addText(slot, '')
      if (layer.lockedForMerchant) return void showToast(t('canvasEd.layerLocked'))
      controller.value?.selectLayer(layer.id)
      panel.value = 'text'
    },

    duplicate(): void {
      if (selectedId.value && hasRoom())
        controller.value?.duplicateLayer(selectedId.value, EDITOR_LAYER_LIMIT)
    },

    toBackground(): void {
      // The panel and its toast follow only if the controller has really moved the layer's
      // picture.
      if (selectedId.value && controller.value?.promoteLayerToBackground(selectedId.value)) showBackground()
    },

    addProducts(products: readonly Product[], isTemplate: boolean): void {
      if (!controller.value || !products.length) return
      const insertion = insertProducts(controller.value.getDoc(), products, isTemplate)
      const { newestId, result, isFull } = insertion
      // No result means that nothing was inserted, so the document is not set again.
      if (result) controller.value.setDoc(insertion.doc)
      // Comes after `setDoc`, because the newest layer exists only in the new document.
      if (newestId) controller.value.selectLayer(newestId)
      // Both sentences can appear: some products were added, and the rest found no room.
      showToast(joinedSentences(result && t(result), isFull && limitText()))
    },
  }
}
