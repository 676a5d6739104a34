import { listDevices, type Device } from '@/core/api/devices'
import { readAllRows } from '@/core/api/readAllRows'

/** All displays of the merchant that stand in a store. */
export async function listBoundDevices(): Promise<Device[]> {
  const devices = await readAllRows((page) => listDevices(page, { silent: true }))
  return devices.filter(({ storeId }) => storeId)
}
