import { asRecord } from '@/core/records'
import { readChoiceFilters, type TemplateChoiceFilters } from '../templates/choiceFilters'

export const START_TABS = ['free', 'templates'] as const
export type StartTab = (typeof START_TABS)[number]

export interface StartState extends TemplateChoiceFilters {
  tab: StartTab
}

/** What the history kept of an earlier visit. Whatever does not read is as on the first one. */
export function readStartState(kept: unknown): StartState {
  const { tab } = asRecord(kept)
  return { tab: START_TABS.find((known) => known === tab) ?? 'free', ...readChoiceFilters(kept) }
}
