export interface UiSelectOption<T = unknown> {
  value: T
  label: string
  /** A second line. */
  sub?: string
  /** The address of a picture. */
  cover?: string
  disabled?: boolean
  /** Takes the place of the second line while the option is disabled. */
  disabledReason?: string
}

type Options = readonly UiSelectOption[]

export function secondLine({ sub, disabled, disabledReason }: UiSelectOption): string {
  return (disabled && disabledReason) || sub || ''
}

export function matchingOptions<Option extends UiSelectOption>(
  options: readonly Option[],
  query: string,
): readonly Option[] {
  const words = query.trim().toLowerCase()
  if (!words) return options
  return options.filter((option) => `${option.label} ${secondLine(option)}`.toLowerCase().includes(words))
}

export const PIECE_LENGTH = 50

interface Piece<Option> {
  /** The place of its first option in the whole list. */
  first: number
  options: readonly Option[]
  height: number
}

/** Cuts a long list into pieces that the browser can leave out while they are out of sight. */
export function inPieces<Option extends UiSelectOption>(options: readonly Option[]): Piece<Option>[] {
  return Array.from({ length: Math.ceil(options.length / PIECE_LENGTH) }, (_, index) => {
    const first = index * PIECE_LENGTH
    const piece = options.slice(first, first + PIECE_LENGTH)
    return { first, options: piece, height: piece.reduce((sum, option) => sum + rowHeight(option), 0) }
  })
}

/** As the list draws it, when its texts need one line each. */
function rowHeight(option: UiSelectOption): number {
  if (option.cover) return 62
  return secondLine(option) ? 56 : 44
}

export type SelectState = 'normal' | 'loading' | 'error'
export type SelectViewState = 'list' | 'noMatch' | 'empty' | 'loading' | 'error'

export function selectViewState(state: SelectState, found: number, query: string): SelectViewState {
  if (state === 'loading' || state === 'error') return state
  if (state === 'normal' && found > 0) return 'list'
  return state === 'normal' && query.trim() ? 'noMatch' : 'empty'
}

export const isEnabled = (option: UiSelectOption | undefined): boolean => !!option && !option.disabled
export const firstEnabled = (options: Options): number => options.findIndex(isEnabled)
export const lastEnabled = (options: Options): number => options.findLastIndex(isEnabled)

/** The next option that can be chosen, or -1 at the end of the list. */
export function nextEnabled(options: Options, from: number, step: 1 | -1): number {
  let index = from + step
  while (options[index]?.disabled) index += step
  return options[index] ? index : -1
}

const TYPING_PAUSE = 600

/** Finds an option by the first letters of its label, typed without a pause. */
export function createTypeahead(): (character: string, options: Options) => number {
  let typed = ''
  let typedAt = -Infinity
  return (character, options) => {
    const now = Date.now()
    typed = now - typedAt > TYPING_PAUSE ? character : typed + character
    typedAt = now
    const start = typed.toLowerCase()
    return options.findIndex((option) => isEnabled(option) && option.label.toLowerCase().startsWith(start))
  }
}

let created = 0

export function nextSelectId(): string {
  created++
  return `ui-select-${created}`
}
