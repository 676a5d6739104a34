import { formatBytes } from '@/core/format/bytes'

/** A size for a sentence of any direction: number and unit stay together and in order. */
export function sizeText(bytes: number): string {
  return `\u2066${formatBytes(bytes).replace(' ', '\u00a0')}\u2069`
}
