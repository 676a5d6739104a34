import { listDevices, type Device } from '@/core/api/devices'

const PAGE_SIZE = 100

/** All displays of the merchant that stand in a store. */
export async function listBoundDevices(): Promise<Device[]> {
  const devices: Device[] = []
  for (let page = 1; ; page++) {
    const { data } = await listDevices({ page, pageSize: PAGE_SIZE }, { silent: true })
    devices.push(...data.list)
    if (!data.list.length || devices.length >= (data.total || devices.length)) break
  }
  return devices.filter(({ storeId }) => storeId)
}
