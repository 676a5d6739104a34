import type { Connect, Plugin } from 'vite'
import { screensPage } from './displays/screensPage'

/** Puts the phone's stand-in in front of the app's own code. */
export default function phone(): Plugin {
  const showDisplays = (server: { middlewares: Connect.Server }) => {
    server.middlewares.use('/phone/displays', (request, response, next) => {
      // The modules in that folder are served as they are.
      if (request.url !== '/') return next()
      response.setHeader('Content-Type', 'text/html; charset=utf-8').end(screensPage)
    })
  }
  return {
    name: 'phone',
    transformIndexHtml: {
      order: 'pre',
      handler: () => [{ tag: 'script', attrs: { type: 'module', src: '/phone/main.ts' }, injectTo: 'head' }],
    },
    configureServer: showDisplays,
    configurePreviewServer: showDisplays,
  }
}
