import { ratioShape } from '@/core/media/orientation'

const COMMON = ['1:1', '5:4', '4:3', '3:2', '16:9', '21:9', '4:5', '3:4', '2:3', '9:16']
/** A difference that nobody sees: films are cut to whole blocks. */
const CLOSE = 0.02
const LARGEST_PART = 30

/** A ratio as people say it. That of an upload comes in pixels: "1920:1080". */
export function ratioName(ratio: string): string {
  const shape = ratioShape(ratio)
  const others = Array.from({ length: LARGEST_PART }, (_, at) => `${Math.round(shape * (at + 1))}:${at + 1}`)
  return [...COMMON, ...others].find((name) => Math.abs(ratioShape(name) / shape - 1) < CLOSE) ?? ratio
}
