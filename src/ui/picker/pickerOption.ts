/**
 * One choice of a picker, which carries its own selected state.
 */
export interface PickerOption {
  id: number
  name: string
  detail?: string
  isSelected: boolean
}
