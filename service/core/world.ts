import { AI_CONSENT_VERSION } from '../../src/core/http/aiConsentVersion'
import type { Files } from './files'
import type { State } from './state'

export const SWITCHED_ANSWERS = ['fail', 'hang', 'late', 'unanswered', '404'] as const

/** Decides what a request to some endpoint gets in place of its answer. */
export interface Switch {
  method: string
  path: string
  answer: (typeof SWITCHED_ANSWERS)[number] | Refused
  /** How many requests still pass before it holds. */
  after: number
  /** How many more requests it holds for. */
  times: number
  /** Settles when the switch is turned off, so that hanging requests go on. */
  off: Promise<void>
  turnOff: () => void
}

export interface Refused {
  code: number
  message: string
  data: unknown
  status: number
}

/** How the service as a whole behaves; tests and people turn these. */
export const DEFAULT_FEATURES = {
  /** A new sign-in ends the account's older sessions. */
  oneDevice: true,
  /** The service can send e-mail. */
  email: true,
  /** Sign-in with Google, Apple and Facebook, with made-up identities. */
  social: true,
  /** The AI-processing notice that merchants must have agreed to. */
  aiConsentVersion: AI_CONSENT_VERSION,
  /** The reason for which every generation is refused. */
  refuseGeneration: '',
  /** The id of a scene that has left the library; 0 for none. */
  withdrawnBackdrop: 0,
  /** How many displays a merchant may bind. */
  deviceSlots: 20,
  /** As older services did it: a display that owes a stop cannot be unbound. */
  strictUnbinding: false,
  /** Every change to what displays play waits until somebody has looked at it. */
  reviewPublishing: false,
  /** What merchants write in the talk is understood, and not just taken as an answer. */
  understanding: true,
  /** Why updates of displays that begin now will not go well. */
  updateOutcome: '',
  /** A newer version of the app: "none", "offered" or "required". */
  appUpdate: 'none',
}
export type Features = typeof DEFAULT_FEATURES

/** A service of its own: tests that run side by side each have one. */
export interface World {
  readonly id: string
  state: State
  features: Features
  switches: Switch[]
  /** Codes "sent" by e-mail, newest first. */
  codes: { email: string; code: string; purpose: string }[]
  files: Files
  /** Tells the person who runs the service something. */
  log: (line: string) => void
  /** The time at which it stands still while something that was due earlier is done. */
  stoppedAt?: number
}

/** Where the main world stays between runs. */
export interface Shelf {
  load(): State | null
  save(state: State): void
  files: Files
}

export interface Worlds {
  get(id: string): World
  reset(id: string): World
  /** To be called after each request: what it changed reaches the shelf shortly after. */
  keep(world: World): void
}

export const MAIN_WORLD = 'main'

export function now(world: World): number {
  return world.stoppedAt ?? Date.now() + world.state.clockAhead
}

/** The same world at a moment that has passed. */
export function worldAt(world: World, time: number): World {
  return { ...world, stoppedAt: time }
}

export function nextId(world: World): number {
  return ++world.state.lastId
}
