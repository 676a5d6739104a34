import type { IconName } from '@/ui/icons'

/** False or a text means that the work failed; the text says why. */
export type MenuOutcome = void | boolean | string
export type MenuWork = () => MenuOutcome | Promise<MenuOutcome>

export interface UiMenuItem {
  key: string
  label: string
  icon?: IconName
  danger?: boolean
  disabled?: boolean
  /** Done when the item is chosen, while the menu waits. */
  run?: MenuWork
  /** For a failure without a text of its own. */
  errorText?: string
}

export async function outcomeOf(work: MenuWork): Promise<MenuOutcome> {
  try {
    return await work()
  } catch {
    return false
  }
}
