/** Digits in groups and what stands between them. A bracket belongs to them only where another group follows it. */
const GROUPS =
  /(^|[^\p{Nd}:.,/])((?! )(?:\p{Nd}|\+(?=\p{Nd})|\((?=\+?\p{Nd}+\)[ -]?\p{Nd})|\)(?=[ -]?\p{Nd})|[ -](?=[\p{Nd}(]))+)(?![:./]\p{Nd})/gu
const DATE = /^\p{Nd}{1,2}-\p{Nd}{1,2}-\p{Nd}{4}$|^\p{Nd}{4}-\p{Nd}{1,2}-\p{Nd}{1,2}$/u

function isPhoneNumber(text: string): boolean {
  const groups = text.match(/\p{Nd}+/gu) ?? []
  const { length } = groups.join('')
  if (length < 7 || length > 15 || DATE.test(text)) return false
  if (/^[+(]/.test(text)) return true
  const [first = '', second = ''] = groups
  // "1500-2000" goes from one to the other, and so does "0900-2200".
  if (groups.length === 2 && text.includes('-')) return /^[0٠]/.test(first) && first.length !== second.length
  return groups.length > 1 && groups.some((group) => group.length > 2)
}

/** Where the phone numbers in a text begin and end. */
export function findPhoneNumbers(text: string): (readonly [start: number, end: number])[] {
  return [...text.matchAll(GROUPS)].flatMap(({ 1: before = '', 2: found = '', index }) => {
    const start = index + before.length
    return isPhoneNumber(found) ? [[start, start + found.length] as const] : []
  })
}
