import type { CanvasDoc, CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import type { SnapGuide } from '../layout/snapToGuides'

/** In canvas pixels. */
export interface Point {
  x: number
  y: number
}

/** Where a layer lies, turned by `rotation` degrees about its top-left corner. */
export interface Place extends Point {
  width: number
  height: number
  rotation: number
}

/** Which handle pulls the selected layer. */
export type Handle = 'corner' | 'side' | 'turn'

export interface ShownCanvas {
  doc: CanvasDoc
  selectedId: string | null
  isPreview: boolean
}

export interface CanvasPicture {
  /** A PNG, or null when the browser gave none. */
  blob: Blob | null
  width: number
  height: number
}

/** The canvas on the screen, as far as the controller needs it. */
export interface CanvasScene {
  show(canvas: ShownCanvas): void
  /** Without them, the selected layer is only marked. */
  showHandles(on: boolean): void
  showGuides(guides: readonly SnapGuide[]): void
  /** Brings the whole canvas into sight, this many screen pixels from the edges. */
  fit(padding: number): void
  /** Fits it and comes closer by the factor. */
  zoom(factor: number): void
  setBackground(colour: string): void
  /** Opens the box in which the text of a layer is typed over. */
  openText(layer: CanvasTextLayer): void
  /** Closes that box. The text that stands in it, or nothing when none was open. */
  closeText(): string | undefined
  /** Takes the selected layer out of the finger's hold. */
  letGo(): void
  /** The finished picture in full size. It rejects when a visible picture can't be had. */
  draw(doc: CanvasDoc): Promise<CanvasPicture>
  destroy(): void
}

/** What the merchant does on it. */
export interface SceneEvents {
  /** Around a fingertip, `reach` canvas pixels count as touched. */
  tapped(point: Point, reach: number): void
  /** The handles of one line of text may lie over the next. */
  handleTapped(point: Point): void
  /** Answers where the layer goes: a guide may hold it. */
  moved(to: Point): Point
  pulled(to: Place, handle: Handle): void
  released(): void
  /** A second finger came down: the layer goes back to where it was. */
  calledOff(): void
  /** The text in the open box differs from what stands in the document. */
  typed(): void
  textLeft(): void
}

export type OpenScene = (host: HTMLElement, background: string, events: SceneEvents) => CanvasScene
