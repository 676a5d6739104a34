/** The texts that name what an account has. */
export const ASSET_NAMES = {
  ads: 'me.ads',
  products: 'me.products',
  stores: 'me.stores',
  devices: 'me.devices',
} as const
