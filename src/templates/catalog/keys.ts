/** In the order in which their states are told. */
export const TEMPLATE_KINDS = ['image', 'menu', 'video', 'layout', 'canvas'] as const
export type TemplateKind = (typeof TEMPLATE_KINDS)[number]

export const SCENE_KEY_PATTERN = /^[a-z][a-z0-9_-]{0,39}$/
export const STYLE_KEY_PATTERN = /^[a-z0-9][a-z0-9_-]{0,49}$/

/** Names a template in addresses, favourites and tasks. The automatic menu style has no id of its own. */
export function templateItemKey(kind: TemplateKind, id: string | number): string {
  return `${kind}--${id === '' ? 'auto' : id}`
}

export function isTemplateKey(value: unknown): value is string {
  return (
    typeof value === 'string' &&
    /^((image|menu)--[a-z0-9][a-z0-9_-]{0,49}|(video|layout|canvas)--[1-9]\d{0,9})$/.test(value)
  )
}

export const ORIENTATIONS = ['vertical', 'horizontal'] as const
export type TemplateOrientation = (typeof ORIENTATIONS)[number]

/** The keys of their names. */
export const ORIENTATION_NAMES = { vertical: 'tpl.vertical', horizontal: 'tpl.horizontal' } as const
