import { SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { digest, newToken } from './passwords'
import type { Grant } from './records'

export const GRANT_LIFE = 900

/** A token that allows one step, given for a right code, password or social account. */
export function giveGrant(world: World, purpose: Grant['purpose'], accountId: number): string {
  const token = newToken()
  const time = now(world)
  const valid = world.state.grants.filter(({ until }) => until > time)
  const grant = { purpose, accountId, token: digest(token), until: time + GRANT_LIFE * SECOND }
  world.state.grants = [...valid, grant]
  return token
}

/** The grant that a token stands for, which is used up by it. */
export function takeGrant(world: World, purpose: Grant['purpose'], token: string): Grant | undefined {
  const known = digest(token)
  const grant = world.state.grants.find(
    (given) => given.purpose === purpose && given.token === known && now(world) < given.until,
  )
  world.state.grants = world.state.grants.filter((other) => other !== grant)
  return grant
}
