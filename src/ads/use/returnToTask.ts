import { errorCode, isClientError } from '@/core/http/errors'
import { completeCreationFlow, loadCreationFlow } from '@/core/navigation/creationFlow'
import { getDevice } from '@/devices/api'

interface Return {
  userId: number | undefined
  flowId: unknown
  adId: number
  isCurrent: () => boolean
}

/**
 * Hands a work to the task that it was made for, and gives the page of that task. "expired" when the task no longer
 * waits for it; "unreachable" when nobody can tell just now: the task still waits, and the merchant can try again.
 */
export async function returnToTask({
  userId,
  flowId,
  adId,
  isCurrent,
}: Return): Promise<{ path: string | null } | 'expired' | 'unreachable'> {
  const flow = loadCreationFlow(userId, flowId)
  if (!flow) return 'expired'
  try {
    const { data } = await getDevice(flow.deviceId, { silent: true })
    if (data.storeId !== flow.storeId) return 'expired'
  } catch (error) {
    const isBusy = errorCode(error) === 429
    return isClientError(error) && !isBusy ? 'expired' : 'unreachable'
  }
  return { path: isCurrent() ? completeCreationFlow(userId, flowId, adId) : null }
}
