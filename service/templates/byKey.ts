import { canvases } from './canvases'
import { imageStyles } from './imageStyles'
import { layouts } from './layouts'
import { menuStyles } from './menuStyles'
import type { Template } from './records'
import { videos } from './videos'

interface KeyedTemplate {
  kind: string
  id: string
  /** The app makes up the names of layouts. */
  name?: Template['name']
}

const entry = (kind: string, key: string | number, { id, name }: Omit<KeyedTemplate, 'kind'>) =>
  [`${kind}--${key}`, { kind, id, name }] as const

/** By the keys that they have in the app. */
export const templatesByKey: ReadonlyMap<string, KeyedTemplate> = new Map<string, KeyedTemplate>([
  ...imageStyles.map((style) => entry('image', style.id, style)),
  ...menuStyles.map((style) => entry('menu', style.id, style)),
  ...videos.map((video) => entry('video', video.number, video)),
  ...canvases.map((canvas) => entry('canvas', canvas.number, canvas)),
  ...layouts.map(({ number }) => entry('layout', number, { id: String(number) })),
])
