// Within the code: they are the largest thing on the first screen, and need no request of their own.
import type { Orientation } from '@/core/media/orientation'
import portrait from './cafe-screen-hero.svg?inline'
import landscape from './cafe-screen-landscape.svg?inline'
import type { Quad } from './perspective'

/** A drawn shop with a screen on its wall, measured in the drawing's own pixels. */
export interface ScreenArt {
  art: string
  artW: number
  artH: number
  /** The screen before it hangs on the wall. */
  screenW: number
  screenH: number
  /** The part of the drawing, from 0 to 1, that stays in place when its sides are cut. */
  posX: number
  quad: Quad
  /** The box that stands for the screen when the drawing does not load: left, top, width, height. */
  frame: readonly [number, number, number, number]
  /** Where the counter begins at the left and at the right edge. */
  counter: readonly [number, number]
}

export const SHOPS: Readonly<Record<Orientation, ScreenArt>> = {
  portrait: {
    art: portrait,
    artW: 720,
    artH: 900,
    screenW: 360,
    screenH: 640,
    posX: 0.48,
    quad: [
      [198, 79],
      [542, 50],
      [544, 785],
      [198, 754],
    ],
    frame: [184, 34, 392, 806],
    counter: [764, 849],
  },
  landscape: {
    art: landscape,
    artW: 1280,
    artH: 720,
    screenW: 640,
    screenH: 360,
    posX: 0.5,
    quad: [
      [305, 135],
      [1124, 84],
      [1124, 568],
      [303, 554],
    ],
    frame: [284, 62, 870, 530],
    counter: [597, 631],
  },
}
