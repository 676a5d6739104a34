const EDGE = 8
const GAP = 8
const DEFAULT_MIN_WIDTH = 240
const MIN_HEIGHT = 120
/** Enough for a search field and a full list. */
const FULL_HEIGHT = 294
/** The list scrolls beyond this. */
export const LIST_HEIGHT = 224

export interface Box {
  left: number
  right: number
  top: number
  bottom: number
}

export interface SelectPlacement {
  /** The panel's top edge, or its bottom edge when it opens upwards. */
  top: number
  left: number
  width: number
  maxHeight: number
  up: boolean
}

/** What is seen of the window: less than the whole where a phone's keyboard lies over it. */
export function visibleWindow(): Box {
  const view = window.visualViewport
  const left = view?.offsetLeft ?? 0
  const top = view?.offsetTop ?? 0
  const width = view?.width ?? (document.documentElement.clientWidth || window.innerWidth)
  return { left, top, right: left + width, bottom: top + (view?.height ?? window.innerHeight) }
}

/** Where a panel may stand: what is seen of the window, no wider than the sheet or page around the trigger. */
export function selectBounds(view: Box, surroundings: Pick<Box, 'left' | 'right'>): Box {
  const hasWidth = surroundings.right > surroundings.left
  return {
    left: (hasWidth ? Math.max(view.left, surroundings.left) : view.left) + EDGE,
    right: (hasWidth ? Math.min(view.right, surroundings.right) : view.right) - EDGE,
    top: view.top + EDGE,
    bottom: view.bottom - EDGE,
  }
}

export interface SelectMeasures {
  trigger: Box
  bounds: Box
  /** 0 asks for the usual one. */
  minWidth: number
  /** Of the panel with its list at full height; null before it is drawn. */
  height: number | null
  isRtl: boolean
}

export function placeSelect({ trigger, bounds, minWidth, height, isRtl }: SelectMeasures): SelectPlacement {
  const wantedWidth = Math.max(trigger.right - trigger.left, minWidth || DEFAULT_MIN_WIDTH)
  const width = Math.max(0, Math.min(wantedWidth, bounds.right - bounds.left))
  const wantedLeft = isRtl ? trigger.right - width : trigger.left
  const left = Math.min(Math.max(wantedLeft, bounds.left), bounds.right - width)

  // A phone's keyboard may cover the trigger; the panel then ends where the keyboard begins.
  const below = Math.max(trigger.bottom + GAP, bounds.top)
  const above = Math.min(trigger.top - GAP, bounds.bottom)
  const roomBelow = Math.max(0, bounds.bottom - below)
  const roomAbove = Math.max(0, above - bounds.top)
  const panelHeight = Math.min(height ?? FULL_HEIGHT, FULL_HEIGHT)
  const up = roomBelow < panelHeight && roomAbove > roomBelow

  const maxHeight = Math.max(MIN_HEIGHT, up ? roomAbove : roomBelow)
  const shownHeight = Math.min(panelHeight, maxHeight)
  // Where neither side has room, the panel covers its trigger rather than leave the screen.
  const top = up ? Math.max(above, bounds.top + shownHeight) : Math.min(below, bounds.bottom - shownHeight)
  return { top, left, width, maxHeight, up }
}
