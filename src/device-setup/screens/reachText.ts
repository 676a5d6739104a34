import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { NetworkStatus } from '../link/deviceLink'

/** How far a display gets from its network. */
export const reachText = ({ internetReachable, cloudConnected }: NetworkStatus): string =>
  joined(
    t(internetReachable ? 'net.internetOk' : 'net.internetDown'),
    t(cloudConnected ? 'net.cloudOk' : 'net.cloudDown'),
  )
