import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import type { Figure } from './artwork/characters'
import type { CharacterStyle } from './artwork/characterStyles'
import type { DishName } from './artwork/dishes'
import type { RoomName } from './artwork/goods'
import type { GroundName } from './artwork/grounds'
import type { PictureName } from './artwork/pictures'
import type { Poster } from './artwork/poster'
import type { PlaceName } from './artwork/scenery'
import type { Showcase } from './artwork/showcase'
import type { ShowcasePicture } from './artwork/showcasePictures'
import type { PaletteName } from './artwork/themes'

/** A picture or film under an address of its own. Only what a merchant uploaded has bytes that are kept. */
export type Medium =
  | { kind: 'picture'; picture: PictureName; palette: PaletteName }
  | { kind: 'dish'; dish: DishName }
  | { kind: 'goods'; picture: ShowcasePicture; room: RoomName }
  | { kind: 'poster'; poster: Poster; photo?: string }
  | { kind: 'character'; figure: Figure }
  | { kind: 'characterStyle'; style: CharacterStyle }
  | { kind: 'scenery'; place: PlaceName }
  | { kind: 'showcase'; showcase: Showcase }
  /** A template with what a merchant put into it. The pictures are media too; empty for none. */
  | { kind: 'filled'; showcase: Showcase; photos: string[]; logo: string; character: string }
  /** What an ad that is made by hand consists of, and the ad itself. */
  | { kind: 'cutout'; picture: ShowcasePicture }
  | { kind: 'ground'; ground: GroundName; shape: 'vertical' | 'horizontal' }
  | { kind: 'canvas'; document: CanvasDoc }
  | { kind: 'film'; picture: PictureName; shape: 'landscape' | 'portrait' }
  | { kind: 'upload'; type: string }
  /** Another medium as it goes out to others: with the maker's mark, or on a poster with a title and a line. */
  | { kind: 'marked'; of: string }
  | { kind: 'sharePoster'; of: string; title: string; line: string }
