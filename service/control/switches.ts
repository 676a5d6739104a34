import { createMiddleware } from 'hono/factory'
import { answer, messageIn, type ServiceEnv } from '../core/answers'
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

export const switchedAnswers = createMiddleware<ServiceEnv>(async (c, next) => {
  const world = c.get('world')
  const request = { path: c.req.path.replace('/api/v1', ''), method: c.req.method }
  const given = world.switches.find((candidate) => isFor(candidate, request))
  if (!given) return next()
  if (--given.times <= 0) world.switches = world.switches.filter((other) => other !== given)

  if (given.answer === 'hang') {
    await given.off
    return next()
  }
  if (given.answer === 'fail') return answer(c, 500, messageIn(c, 'serviceFailed'), null, 500)
  if (given.answer === '404') return answer(c, 404, messageIn(c, 'notFound'), null, 404)
  const { code, message, data, status } = given.answer
  return answer(c, code, message, data, status)
})
