import { isId, isRecord } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import { isSafeRedirect } from './safeRedirect'

const ONE_DAY = 86_400_000
const FLOW_ID = /^[a-zA-Z0-9-]{1,80}$/

/** Takes a display's task page to a creation page and brings the created work back. */
export interface CreationFlowState {
  returnTo: string
  deviceId: number
  storeId: number
  /** The new-task form to restore; only the task page reads it. */
  task?: Record<string, unknown>
  /** The place in an existing task that the work is for. */
  target?: { scheduleId: number; position: number; replace: boolean; assetIds: number[] }
  /** The ad that was created and chosen. */
  resultId?: number
  /** When it was written last. */
  updatedAt?: number
}

const keysOf = (userId: number) => `creation-flow:${userId}:`

function readFlow(value: unknown): CreationFlowState | null {
  if (!isRecord(value) || !isId(value.deviceId)) return null
  const page = isRecord(value.target) ? `tasks/${String(value.target.scheduleId)}/media` : 'new-task'
  return value.returnTo === `/devices/${value.deviceId}/${page}`
    ? (value as unknown as CreationFlowState)
    : null
}

function record(userId: number, flowId: string): StoredRecord<CreationFlowState> {
  return storedRecord({
    key: keysOf(userId) + flowId,
    read: readFlow,
    storage: 'work',
    version: 1,
    maxAge: ONE_DAY,
  })
}

export function saveCreationFlow(
  userId: number,
  state: CreationFlowState,
  flowId: string = newRequestId(),
): string {
  record(userId, flowId).write(state)
  return flowId
}

export function loadCreationFlow(userId: number | undefined, flowId: unknown): CreationFlowState | null {
  if (!userId || typeof flowId !== 'string' || !FLOW_ID.test(flowId)) return null
  return record(userId, flowId).read()
}

/** The task that waits for what is made on the page in front. */
export function flowInAddress(): string | undefined {
  return new URLSearchParams(location.search).get('flow') ?? undefined
}

/** All that are kept for a merchant, by their ids, the newest first. */
export function keptFlows(userId: number): (readonly [id: string, flow: CreationFlowState])[] {
  return keptNames(keysOf(userId))
    .flatMap((id) => {
      const flow = loadCreationFlow(userId, id)
      return flow ? [[id, flow] as const] : []
    })
    .sort(([, a], [, b]) => Number(b.updatedAt) - Number(a.updatedAt))
}

/** Notes the created ad and gives the page to return to. */
export function completeCreationFlow(
  userId: number | undefined,
  flowId: unknown,
  resultId: number,
): string | null {
  const state = loadCreationFlow(userId, flowId)
  if (!state || !userId || !isId(resultId)) return null
  saveCreationFlow(userId, { ...state, resultId }, String(flowId))
  return `${state.returnTo}?flow=${encodeURIComponent(String(flowId))}`
}

/** Whether a task's page may be left by a step back. The pages on the way to its ad have had their turn. */
export function isOutsideFlow(previous: string | null, flowId: unknown): boolean {
  if (!isSafeRedirect(previous)) return false
  const flow = new URLSearchParams(previous.split('?')[1]).get('flow')
  return flow === null || flow !== flowId
}

export function removeCreationFlow(userId: number, flowId: unknown): void {
  if (typeof flowId === 'string') record(userId, flowId).remove()
}
