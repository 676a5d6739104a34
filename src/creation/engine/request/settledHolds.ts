/**
 * Stands between what the merchant has settled and what they said freely, most of it earlier. The generator reads it in
 * English, like the roles of pictures.
 */
export const SETTLED_HOLDS =
  'Everything above is settled, and so are the products with their prices. Where the notes below differ from it, it holds. Take no price and no date from the notes.'
