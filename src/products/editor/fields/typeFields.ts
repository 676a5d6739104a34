import type { ProductForm } from '../form/productForm'

type FieldOf<Kind> = {
  [Field in keyof ProductForm]: ProductForm[Field] extends Kind ? Field : never
}[keyof ProductForm]

/** Choices whose words are stored with the product, in the language in which they were chosen. */
export interface OptionGroup {
  field: FieldOf<string[]>
  /** Of the texts under "product": the group's name, and where its options stand. */
  heading: string
  texts: string
  options: readonly string[]
}

const TASTES: OptionGroup = {
  field: 'tasteTags',
  heading: 'taste',
  texts: 'tasteOptions',
  options: ['sweet', 'salty', 'spicy', 'sour', 'bitter', 'light', 'maLa', 'fresh', 'sauce', 'other'],
}
const SIZES: OptionGroup = {
  field: 'sizes',
  heading: 'sizes',
  texts: 'sizeOptions',
  options: ['xs', 's', 'm', 'l', 'xl', 'xxl', 'xxxl', 'free'],
}
const SEASONS: OptionGroup = {
  field: 'seasons',
  heading: 'season',
  texts: 'seasonOptions',
  options: ['spring', 'summer', 'autumn', 'winter', 'all'],
}
const SKIN_TYPES: OptionGroup = {
  field: 'skinTypes',
  heading: 'skinType',
  texts: 'skinTypeOptions',
  options: ['all', 'dry', 'oily', 'combo', 'sensitive'],
}

interface TypeFields {
  options?: readonly OptionGroup[]
  hasSpicyLevel?: true
  /** Free texts, each called after its own name under "product". */
  details?: readonly FieldOf<string>[]
  hasColors?: true
  hasSpecifications?: true
}

const FIELDS = new Map<string, TypeFields>([
  ['general', { hasSpecifications: true }],
  ['retail', { details: ['brand'], hasSpecifications: true }],
  [
    'food',
    {
      options: [TASTES],
      hasSpicyLevel: true,
      details: ['ingredients', 'cookingMethod', 'nutrition', 'targetAudience'],
    },
  ],
  ['electronics', { details: ['brand', 'model', 'warranty'], hasColors: true, hasSpecifications: true }],
  [
    'clothing',
    { options: [SIZES, SEASONS], details: ['brand', 'material', 'style'], hasSpecifications: true },
  ],
  [
    'equipment',
    {
      details: ['brand', 'model', 'power', 'dimensions', 'weight', 'warranty', 'certifications'],
      hasSpecifications: true,
    },
  ],
  ['beauty', { options: [SKIN_TYPES], details: ['brand', 'capacity', 'usage'] }],
  [
    'furniture',
    { details: ['brand', 'furnitureMaterial', 'furnitureSize', 'assembly'], hasSpecifications: true },
  ],
])

/** What can be told of a product of this type beyond its name and price. */
export const fieldsOfType = (type: string): TypeFields => FIELDS.get(type) ?? {}

/** The list without an option in any of its languages, or with it in the words of today. */
export function toggleOption(chosen: readonly string[], words: readonly string[], own: string): string[] {
  const others = chosen.filter((entry) => !words.includes(entry))
  return others.length < chosen.length ? others : [...chosen, own]
}

/** The list with what was typed, unless it is there already or nothing was. */
export function withColor(colors: readonly string[], typed: string): string[] {
  const color = typed.trim()
  return color && !colors.includes(color) ? [...colors, color] : [...colors]
}
