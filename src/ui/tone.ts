/** What a state means for the merchant; `data-tone` gives an element its colours. */
export type Tone = 'neutral' | 'brand' | 'success' | 'warning' | 'danger'
