type Point = readonly [x: number, y: number]

/** The corners of a screen in a picture: top left, top right, bottom right, bottom left. */
export type Quad = readonly [Point, Point, Point, Point]

/** The transform that lays a box of this size, about its top left corner, onto the four corners. */
export function perspectiveMatrix(quad: Quad, width: number, height: number): string {
  const [[x0, y0], [x1, y1], [x2, y2], [x3, y3]] = quad
  const dx1 = x1 - x2
  const dx2 = x3 - x2
  const sx = x0 - x1 + x2 - x3
  const dy1 = y1 - y2
  const dy2 = y3 - y2
  const sy = y0 - y1 + y2 - y3

  const det = dx1 * dy2 - dx2 * dy1
  const g = (sx * dy2 - dx2 * sy) / det
  const h = (dx1 * sy - sx * dy1) / det
  const a = x1 - x0 + g * x1
  const b = x3 - x0 + h * x3
  const d = y1 - y0 + g * y1
  const e = y3 - y0 + h * y3

  const columns = [
    ...[a / width, d / width, 0, g / width],
    ...[b / height, e / height, 0, h / height],
    ...[0, 0, 1, 0],
    ...[x0, y0, 0, 1],
  ]
  return `matrix3d(${columns.map((value) => Number(value.toFixed(8))).join()})`
}
