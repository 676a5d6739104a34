/** What a state means for the merchant; `data-tone` gives an element its colours. */
export type Tone = 'neutral' | 'brand' | 'success' | 'warning' | 'danger'

/** A state in a word or two, in the colours of its tone. */
export interface Badge {
  label: string
  tone: Tone
}
