const drawings = import.meta.glob<string>('./empty/*.svg', { query: '?raw', import: 'default', eager: true })

const ALIASES: Readonly<Record<string, string>> = { task: 'notice', error: 'network' }

/** The drawing for what is missing; a kind without one of its own gets the paper plane of "create". */
export function emptyArt(kind: string): string {
  return drawings[`./empty/${ALIASES[kind] ?? kind}.svg`] ?? drawings['./empty/create.svg'] ?? ''
}
