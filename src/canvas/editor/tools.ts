/*
 * Decides which tools the editor offers at the moment. A selected layer brings the tools of its
 * type; without one, the general tools appear, with generation at the end where it is possible.
 * The lists are constants shared between calls, hence readonly, and their texts are message keys,
 * not words to show.
 */
import type { CanvasLayer } from '@/ads/canvas/canvasDoc'
import type { IconName } from '@/ui/icons'
import type { CanvasPanelKind } from '../panels/canvasPanel'

/** Opens the panel of that name, or does something at once. */
export type ToolAction = CanvasPanelKind | 'products' | 'toBackground' | 'duplicate'

interface Tool {
  action: ToolAction
  icon: IconName
  text: string
}

/**
 * Shared by the lists of all layer types, so that it is the same everywhere.
 */
const DUPLICATE: Tool = { action: 'duplicate', icon: 'copy', text: 'canvasEd.duplicate' }

const FOR_ALL: readonly Tool[] = [
  { action: 'copy', icon: 'type', text: 'canvasEd.toolText' },
  { action: 'image', icon: 'image', text: 'canvasEd.toolImage' },
  { action: 'products', icon: 'box', text: 'canvasEd.toolProducts' },
  { action: 'background', icon: 'palette', text: 'canvasEd.toolBg' },
  { action: 'layers', icon: 'layers', text: 'canvasEd.toolLayers' },
]

/**
 * Kept out of the general list because it is offered only on a condition.
 */
const GENERATE_ANEW: Tool = { action: 'ai', icon: 'sparkle', text: 'canvasEd.toolAI' }

/**
 * Keyed by layer type, so a new type does not compile until it has its tools here.
 */
const FOR_LAYER: Record<CanvasLayer['type'], readonly Tool[]> = {
  text: [
    { action: 'text', icon: 'type', text: 'canvasEd.toolEditText' },
    { action: 'font', icon: 'edit', text: 'canvasEd.toolFont' },
    { action: 'color', icon: 'palette', text: 'canvasEd.toolColor' },
    { action: 'layout', icon: 'sliders', text: 'canvasEd.toolLayout' },
    DUPLICATE,
  ],
  image: [
    { action: 'replace', icon: 'swap', text: 'canvasEd.toolReplace' },
    { action: 'toBackground', icon: 'bg-image', text: 'canvasEd.toolSetBg' },
    { action: 'crop', icon: 'crop', text: 'canvasEd.toolCrop' },
    { action: 'filter', icon: 'sliders', text: 'canvasEd.toolFilter' },
    { action: 'layout', icon: 'orientation', text: 'canvasEd.toolLayout' },
    DUPLICATE,
  ],
  rect: [{ action: 'layout', icon: 'sliders', text: 'canvasEd.toolLayout' }, DUPLICATE],
}

/**
 * `canGenerateAnew` matters only while nothing is selected. Where it applies, the list is a new
 * array on each call, so don't compare results by identity.
 */
export function toolsFor(selected: CanvasLayer | null, canGenerateAnew: boolean): readonly Tool[] {
  if (selected) return FOR_LAYER[selected.type]
  return canGenerateAnew ? [...FOR_ALL, GENERATE_ANEW] : FOR_ALL
}
