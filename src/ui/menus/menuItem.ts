import type { IconName } from '@/ui/icons'
import type { Work } from '@/ui/work'

export interface UiMenuItem {
  key: string
  label: string
  icon?: IconName
  danger?: boolean
  disabled?: boolean
  /** Done when the item is chosen, while the menu waits. */
  run?: Work
  /** For a failure without a text of its own. */
  errorText?: string
}
