import type { NetworkStatus } from '../link/deviceLink'

export const isOnWifi = (status: NetworkStatus | null): boolean => status?.wifiState === 'CONNECTED'

/** The name of the network that it is on. Not every display tells it, but it has that network saved. */
export const currentNetwork = (status: NetworkStatus | null): string | undefined =>
  status?.ssid ?? (isOnWifi(status) ? status?.savedSsid : undefined)

export const isFullyOnline = (status: NetworkStatus): boolean =>
  isOnWifi(status) && status.internetReachable && status.cloudConnected
