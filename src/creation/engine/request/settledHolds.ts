/**
 * They stand between what the merchant has settled and what they said freely. The generator reads them in English, like the
 * roles of pictures.
 */

/** Most was said before the questions were answered. */
export const SETTLED_HOLDS =
  'Everything above is settled, and so are the products with their prices. Where the notes below differ from it, it holds. Take no price and no date from the notes.'

/** Some was asked for afterwards. */
export const LATER_HOLDS =
  'These changes were asked for last, the latest one at the end. Where they differ from what stands above or from each other, the later one holds, except for prices and dates:'
