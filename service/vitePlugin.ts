import { resolve } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import type { Connect, Logger, Plugin } from 'vite'
import { createService } from './app'
import { createShelf } from './core/shelf'
import { createWorlds } from './core/worlds'

const OURS = /^\/(api\/v1\/|media\/|service(\/[a-z]+)?(\?|$))/

/** Serves the stand-in of the online service from the app's own address. */
export default function service(): Plugin {
  const mount = (server: { middlewares: Connect.Server; config: { root: string; logger: Logger } }) => {
    const { root, logger } = server.config
    const worlds = createWorlds(createShelf(resolve(root, '.service')), (line) => logger.info(line))
    const answer = getRequestListener(createService(worlds).fetch, { overrideGlobalObjects: false })
    server.middlewares.use((request, response, next) => {
      if (OURS.test(request.url ?? '')) void answer(request, response)
      else next()
    })
  }
  return {
    name: 'sovella:service',
    config(_, { mode }) {
      // The app's own samples of template styles, for when the service does not list them.
      if (mode !== 'production') process.env.VITE_MEDIA_BASE_URL ??= '/media/main'
    },
    configureServer: mount,
    configurePreviewServer: mount,
  }
}
