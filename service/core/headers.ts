import { createMiddleware } from 'hono/factory'
import { refuse, type ServiceEnv } from './answers'
import { isTimeZone } from './time'

export const LOCALES = ['zh-HK', 'zh-CN', 'en-US', 'ar'] as const

const CHECKS: Readonly<Record<string, (value: string) => boolean>> = {
  'X-Locale': (value) => LOCALES.some((locale) => locale === value),
  'X-Timezone': isTimeZone,
}

/** The app tells its language and its time zone with every call; whoever calls by hand may leave them out. */
export const knownHeaders = createMiddleware<ServiceEnv>(async (c, next) => {
  for (const [field, isKnown] of Object.entries(CHECKS)) {
    const value = c.req.header(field)
    if (value !== undefined && !isKnown(value)) refuse(400, 'invalidRequest', { field })
  }
  await next()
})
