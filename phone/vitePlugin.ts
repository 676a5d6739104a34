import type { Plugin } from 'vite'

/** Puts the phone's stand-in in front of the app's own code. */
export default function phone(): Plugin {
  return {
    name: 'phone',
    transformIndexHtml: {
      order: 'pre',
      handler: () => [{ tag: 'script', attrs: { type: 'module', src: '/phone/main.ts' }, injectTo: 'head' }],
    },
  }
}
