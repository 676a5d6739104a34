import type { NetworkStatus } from '../link/deviceLink'

export const isOnWifi = (status: NetworkStatus | null): boolean => status?.wifiState === 'CONNECTED'

export const isFullyOnline = (status: NetworkStatus): boolean =>
  isOnWifi(status) && status.internetReachable && status.cloudConnected
