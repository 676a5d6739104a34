import type { Device } from '@/core/api/devices'

/** What a display goes by. */
export const deviceName = ({ name, uniqueCode }: Pick<Device, 'name' | 'uniqueCode'>) => name || uniqueCode

export const connectionKey = ({ status }: Pick<Device, 'status'>) =>
  status === 'online' ? 'u.softwareOnline' : 'u.softwareOffline'
