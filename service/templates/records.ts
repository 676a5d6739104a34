import type { LookName } from '../media/artwork/looks'
import type { ShowcasePicture } from '../media/artwork/showcasePictures'
import type { Good } from './goods'
import type { Words } from './words'

export type Shape = 'vertical' | 'horizontal'

/** The ad that a template shows before anybody has used it. */
export interface Sample {
  look: LookName
  headline: Words
  line: Words
  picture?: ShowcasePicture
  /** In Hong Kong dollars. */
  price?: number
  /** In place of one picture and price. */
  goods?: readonly Good[]
}

/** What all templates have in common. */
export interface Template {
  /** Its name in addresses of sample pictures. */
  id: string
  name: Words
  description: Words
  scenes: readonly string[]
  shapes: readonly Shape[]
  /** Where it is offered; everywhere when absent. */
  regions?: readonly string[]
  sample: Sample
}
