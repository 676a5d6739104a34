/*
 * Turns a display's status and orientation into message keys; a status other than 'online', even
 * an unfamiliar one, reads as offline.
 */
import type { Device } from '@/core/api/devices'
import type { Orientation } from '@/core/media/orientation'

export const connectionKey = ({ status }: Pick<Device, 'status'>) =>
  status === 'online' ? 'u.softwareOnline' : 'u.softwareOffline'

export const orientationKey = (orientation: Orientation) =>
  orientation === 'portrait' ? 'dev.orientPortrait' : 'dev.orientLandscape'
