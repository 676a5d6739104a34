import { path } from '@/core/http/path'

/** The tasks view of a display's page. */
export const deviceTasksRoute = (deviceId: number) => ({
  path: path`/devices/${deviceId}`,
  query: { view: 'tasks' },
})
