import { createMiddleware } from 'hono/factory'
import { refuse, type ServiceEnv } from './answers'
import { language, timeZone } from './checks'

/** The app tells its language and its time zone with every call; whoever calls by hand may leave them out. */
export const knownHeaders = createMiddleware<ServiceEnv>(async (c, next) => {
  for (const [field, check] of Object.entries({ 'X-Locale': language, 'X-Timezone': timeZone })) {
    const value = c.req.header(field)
    if (value !== undefined && check(value) !== null) refuse(400, 'invalidRequest', { field })
  }
  await next()
})
