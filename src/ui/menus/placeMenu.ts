const WINDOW_EDGE = 8
/** Between control and menu: room for the arrow. */
const GAP = 10
/** From the menu's start edge to its arrow, where there is room. */
const ARROW_INSET = 22
const ARROW_MIN_INSET = 18
const MIN_WIDTH = 120
const TWO_ITEMS = 104

export interface MenuPlacement {
  top: number
  left: number
  width: number
  /** From the menu's left edge. */
  arrow: number
  /** The items scroll when there are more. */
  maxHeight: number
  /** The menu stands above its control. */
  up: boolean
}

interface Edges {
  left: number
  right: number
}

export interface MenuMeasures {
  windowWidth: number
  windowHeight: number
  /** What the app fills of the window's width. */
  column: Edges
  /** Null: the menu hangs from the corner where a page's header begins. */
  control: (Edges & { top: number; bottom: number }) | null
  wantedWidth: number
  /** Of the whole menu with all its items in sight; 0 before it is drawn. */
  height: number
  isRtl: boolean
}

/** Hangs a menu from its control, inside the window, with the arrow at the control's centre. */
export function placeMenu(measures: MenuMeasures): MenuPlacement {
  const { windowWidth, windowHeight, column, wantedWidth, height, isRtl } = measures
  const hasColumn = column.right > column.left
  const minX = Math.max(0, hasColumn ? column.left : 0) + WINDOW_EDGE
  const maxX = Math.min(windowWidth, hasColumn ? column.right : windowWidth) - WINDOW_EDGE
  const control = measures.control ?? { left: minX, right: minX + 44, top: 0, bottom: 50 }

  const width = Math.max(MIN_WIDTH, Math.min(wantedWidth, maxX - minX))
  const centre = (control.left + control.right) / 2
  const wantedLeft = isRtl ? centre + ARROW_INSET - width : centre - ARROW_INSET
  const left = Math.min(Math.max(wantedLeft, minX), maxX - width)
  const arrow = Math.min(Math.max(centre - left, ARROW_MIN_INSET), width - ARROW_MIN_INSET)

  // From a control that has scrolled away it hangs at the edge behind which that lies.
  const top = Math.min(control.top, windowHeight)
  const bottom = Math.max(control.bottom, 0)
  const roomBelow = windowHeight - bottom - GAP - WINDOW_EDGE
  const roomAbove = top - GAP - WINDOW_EDGE
  const up = height > roomBelow && roomAbove > roomBelow
  return {
    top: up ? Math.max(WINDOW_EDGE, top - GAP - height) : bottom + GAP,
    left,
    width,
    arrow,
    maxHeight: Math.max(TWO_ITEMS, up ? roomAbove : roomBelow),
    up,
  }
}
