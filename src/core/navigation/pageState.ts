import { isRecord } from '@/core/records'

// Records that belong to one entry of the history: going back finds them again. The router's own keys stay.

export function readPageState<T extends object>(key: string, owner: number): (T & { owner: number }) | null {
  const state: unknown = history.state
  const record = isRecord(state) ? state[key] : null
  return isRecord(record) && record.owner === owner ? (record as T & { owner: number }) : null
}

export function writePageState(key: string, owner: number, record: object): void {
  replaceState(key, { ...record, owner })
}

export function clearPageState(key: string): void {
  if (isRecord(history.state) && history.state[key]) replaceState(key, null)
}

function replaceState(key: string, value: unknown): void {
  try {
    // Through JSON, because the history refuses reactive objects.
    const plain: unknown = JSON.parse(JSON.stringify(value))
    history.replaceState({ ...(history.state as object | null), [key]: plain }, '')
  } catch {
    // Without the record the page starts as if it were opened anew.
  }
}
