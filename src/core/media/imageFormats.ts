const EXTENSIONS = {
  'image/jpeg': ['jpg', 'jpeg'],
  'image/png': ['png'],
  'image/webp': ['webp'],
} as const

export type ImageType = keyof typeof EXTENSIONS

const IMAGE_TYPES = Object.keys(EXTENSIONS) as ImageType[]

/** For the accept attribute of file inputs. */
export const IMAGE_ACCEPT = IMAGE_TYPES.join(',')

const ALIASES = new Map([
  ['image/jpg', 'image/jpeg'],
  ['image/pjpeg', 'image/jpeg'],
  ['image/x-png', 'image/png'],
])

export function declaredType({ type }: Blob): string {
  const lower = type.toLowerCase()
  return ALIASES.get(lower) ?? lower
}

export function asImageType(type: string): ImageType | '' {
  return IMAGE_TYPES.find((accepted) => accepted === type) ?? ''
}

function fits(name: string, type: ImageType): boolean {
  return EXTENSIONS[type].some((extension) => name.toLowerCase().endsWith(`.${extension}`))
}

/** What a file says it is. Only a file that does not say is judged by its name. */
export function imageMimeType(file: File): ImageType | '' {
  const type = declaredType(file)
  return type ? asImageType(type) : (IMAGE_TYPES.find((accepted) => fits(file.name, accepted)) ?? '')
}

/** The name, with the extension of the type unless it has one already. */
export function fittingName(name: string, type: ImageType): string {
  return fits(name, type) ? name : newName(name, type)
}

export function newName(name: string, type: ImageType): string {
  return `${name.replace(/\.[^./\\]*$/, '').trim() || 'image'}.${EXTENSIONS[type][0]}`
}
