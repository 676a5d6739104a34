export interface Display {
  id: number
  /** Null while nobody has bound it. */
  accountId: number | null
  storeId: number | null
  uniqueCode: string
  name: string
  placement: string
  orientation: 'portrait' | 'landscape' | ''
  screenResolution: string
  versionName: string
  firmwareVersion: string
  serialHash: string
  /** Until then it listens for Bluetooth, as somebody asked it to. */
  listeningUntil?: number
  /** When it lost its connection; null while it is online. */
  offlineSince: number | null
  /** The times without a connection that are over. */
  outages?: { from: number; to: number }[]
  /** What is special about the care of its app. A "coarse" one does not report its restart. */
  care?:
    | 'coarse'
    | 'unregistered'
    | 'no release'
    | 'management_locked'
    | 'registry_inactive'
    | 'device_unavailable'
  /** Of its app, the oldest first. How far each has come follows from its times. */
  updates?: AppUpdate[]
  /** What happens when somebody looks an unbound display up or binds it. */
  pairing: 'ready' | 'unregistered' | 'once online' | 'code changes' | 'taken meanwhile'
}

/** What guards a display's own settings. Of a passcode only its hash is kept. */
export interface SettingsLock {
  displayId: number
  /** Counts what merchants and unbinding have changed. */
  revision: number
  /** Null while the settings open without a passcode. */
  passcodeHash: string | null
  /** What the display has not confirmed yet. */
  pending: { passcodeHash: string | null; source: 'merchant' | 'unbind'; since: number } | null
  wrongTries: number
  lockedUntil: number
}

export interface AppUpdate {
  id: string
  requestedAt: number
  /** When it begins at the earliest. */
  scheduledAt?: number
  /** Why it does not go well. */
  outcome?: string
}

/** One work that a display plays over a span of time. How far its delivery got follows from these times. */
export interface PlaybackTask {
  id: number
  accountId: number
  displayId: number
  adId: number
  acceptedAt: number
  /** When the merchant had it sent once more. */
  sentAgainAt?: number
  startTime: number
  /** Null: until somebody stops it. */
  endTime: number | null
  priority: number
  /** Comes round again every day; only the seed has such tasks, so that the shop never stands still. */
  isDaily: boolean
  /** When a daily task no longer comes round. What it plays then is cut short. */
  dailyUntil?: number
  /** As the merchant called it; a task of the seed is called like its work. */
  name?: string
  /** A timed insert: it goes before every task that is none. */
  isTemporary?: boolean
  /** How long a picture stays that has no time of its own; 10 when absent. */
  imageSeconds?: number
  /** Counts the changes to its content, from 1. The display takes each over like a new task. */
  version?: number
  /** When a version before this one was last on screen. */
  playedBefore?: number
  /** Why the display could not take it over; it is sent again when the merchant says so. */
  failure?: string
  /** When it was stopped, dropped or replaced before its time. */
  endedAt?: number
  endReason?: string
}
