// Tells which texts a piece of code names.
const value = String.raw`\$\{(?:[^{}]|\{[^{}]*\})*\}`
const values = new RegExp(value, 'g')
const names = new RegExp(`(['"\`])([a-zA-Z]\\w*\\.(?:[\\w.]|${value})*)\\1`, 'g')
const endings = new RegExp(`(?:\`${value}|\\+\\s*['"\`])([A-Z\\d_.](?:\\w|\\.\\w)*)['"\`]`, 'g')

/** What reads like the key of a text: `dev.title`, also with values in it. */
export const namesIn = (code) => [...code.matchAll(names)].map(([, , name]) => name)

/** What stands behind a value, as in `${key}Title`. */
export const endingsIn = (code) => [...code.matchAll(endings)].map(([, ending]) => ending)

/** Finds the keys that a name stands for: itself, all of its group, and with values in it whatever it may become. */
export function keyFinder(keys) {
  const known = new Map()
  for (const key of keys) {
    const parts = key.split('.')
    for (let end = 1; end <= parts.length; end++) {
      const group = parts.slice(0, end).join('.')
      known.set(group, [...(known.get(group) ?? []), key])
    }
  }
  return (name) => {
    if (name.includes('${') && !known.has(name)) {
      const pattern = new RegExp(`^${name.replaceAll('.', '\\.').replaceAll(values, '.+')}(\\.|$)`)
      known.set(
        name,
        keys.filter((key) => pattern.test(key)),
      )
    }
    return known.get(name) ?? []
  }
}
