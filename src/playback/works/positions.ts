declare const counted: unique symbol

/**
 * What a task plays is counted in three ways, and a number of one means nothing in another: its assets as the service
 * keeps them, where a film that plays three times stands three times; its items, each with all of its assets; and the
 * works that a merchant picked. So a place is a number that remembers what it counts.
 */
type Place<What extends string> = number & { readonly [counted]: What }

/** A place among the assets of a task, from 0. Between assets it is the gap before the asset of that number. */
export type AssetPlace = Place<'assets'>

/** A place in a playlist, from 0. */
export type PlaylistPlace = Place<'playlist'>

export const assetPlace = (place: number) => place as AssetPlace

/** Where the player finds an item of a task; items count from 1. */
export const placeOfItem = ({ index }: { index: number }) => (index - 1) as PlaylistPlace

export const placeBeside = (place: PlaylistPlace, by: 1 | -1) => (place + by) as PlaylistPlace
