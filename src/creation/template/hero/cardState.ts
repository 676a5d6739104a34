/** What the card says about the template. */
export type TemplateCardState = 'ready' | 'removed' | 'loading' | 'failed' | 'missing' | 'none'

interface Lookup {
  /** The draft has a template. */
  isChosen: boolean
  /** The address names one. */
  isAsked: boolean
  isReady: boolean
  /** The catalog no longer has it. */
  isRemoved: boolean
  isLoading: boolean
}

export function templateCardState(lookup: Lookup): TemplateCardState {
  const { isChosen, isAsked, isReady, isRemoved, isLoading } = lookup
  if (!isChosen && !isAsked) return 'none'
  if (isChosen && isReady) return 'ready'
  if (isRemoved) return 'removed'
  if (isLoading) return 'loading'
  return isChosen ? 'failed' : 'missing'
}
