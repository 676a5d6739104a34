export function dataUrlToBlob(dataUrl: string): Blob {
  const comma = dataUrl.indexOf(',')
  const [, type = 'image/png'] = /^data:([^;]+)/.exec(dataUrl.slice(0, comma)) ?? []
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (character) => character.charCodeAt(0))
  return new Blob([bytes], { type })
}
