import { createMiddleware } from 'hono/factory'
import { answer, messageIn, type Call, type ServiceEnv } from '../core/answers'
import { SECOND } from '../core/time'
import type { Switch, World } from '../core/world'

/** "*" stands for one part of a path, "**" for any number of them. */
function isFor({ path, method }: Switch, request: { path: string; method: string }): boolean {
  const pattern = path
    .split('**')
    .map((piece) => piece.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '[^/]+'))
    .join('.*')
  return (method === '*' || method === request.method) && new RegExp(`^${pattern}$`).test(request.path)
}

export function turnOff(world: World, matches: (given: Switch) => boolean): void {
  for (const given of world.switches.filter(matches)) given.turnOff()
  world.switches = world.switches.filter((given) => !matches(given))
}

/**
 * Ends the connection without an answer. A browser whose kept connection ends before the first byte sends the request
 * again by itself; a byte that begins no answer keeps it from that, and its `fetch` rejects.
 */
async function breakConnection(c: Call): Promise<void> {
  const { outgoing } = c.env
  await new Promise<void>((resolve) => outgoing.socket?.end('-', resolve))
  outgoing.destroy()
}

export const switchedAnswers = createMiddleware<ServiceEnv>(async (c, next) => {
  const world = c.get('world')
  const request = { path: c.req.path.replace('/api/v1', ''), method: c.req.method }
  const given = world.switches.find((candidate) => candidate.times > 0 && isFor(candidate, request))
  if (!given || given.after-- > 0) return next()
  // Whoever hangs on one waits for its end.
  if (--given.times <= 0 && given.answer !== 'hang')
    world.switches = world.switches.filter((other) => other !== given)

  if (given.answer === 'hang') {
    await given.off
    return next()
  }
  if (given.answer === 'late') {
    await c.req.text()
    await breakConnection(c)
    await new Promise((resolve) => setTimeout(resolve, 2 * SECOND))
    return next()
  }
  if (given.answer === 'unanswered') {
    await next()
    return breakConnection(c)
  }
  if (given.answer === 'fail') return answer(c, 500, messageIn(c, 'serviceFailed'), null, 500)
  if (given.answer === '404') return answer(c, 404, messageIn(c, 'notFound'), null, 404)
  const { code, message, data, status } = given.answer
  return answer(c, code, message, data, status)
})
