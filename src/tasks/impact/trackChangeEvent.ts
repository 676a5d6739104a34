import { sendTaskChangeEvents } from '@/playback/api'

/** What a merchant did on the way to a change. */
interface ChangeEvent {
  name: string
  operationId?: string
  previewVersion?: string
  kind?: string
  mode?: string
}

const LENGTHS = { operationId: 64, previewVersion: 32, kind: 20, mode: 20 } as const
const FIELDS = ['operationId', 'previewVersion', 'kind', 'mode'] as const

const BATCH = 20
const DELAY = 2000

let queue: ChangeEvent[] = []
let timer: number | undefined

/** Counts what merchants do; nothing in the app waits for it or notices when it fails. */
export function trackChangeEvent(name: string, context: Omit<ChangeEvent, 'name'> = {}): void {
  const event: ChangeEvent = { name }
  for (const field of FIELDS) {
    const value = context[field]
    if (value)
      event[field] = String(value)
        .replace(/[^\w-]+/g, '-')
        .slice(0, LENGTHS[field])
  }
  queue.push(event)
  if (queue.length >= BATCH) sendBatch()
  else timer ??= window.setTimeout(sendBatch, DELAY)
}

function sendBatch(): void {
  clearTimeout(timer)
  timer = undefined
  const batch = queue.slice(0, BATCH)
  queue = queue.slice(BATCH)
  if (!batch.length) return
  void sendTaskChangeEvents(batch).catch(() => {})
  if (queue.length) timer = window.setTimeout(sendBatch, DELAY)
}
