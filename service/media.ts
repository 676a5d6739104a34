import type { Hono } from 'hono'
import { done, type ServiceEnv } from './answers'

export function openMediaRoutes(api: Hono<ServiceEnv>): void {
  // The app takes only host names with a point in them, which leaves out "localhost".
  api.get('/media-config', (c) => {
    const { hostname } = new URL(c.req.url)
    return done(c, { processHosts: hostname.includes('.') ? [hostname] : [] })
  })
}
