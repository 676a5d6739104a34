import { fileURLToPath, URL } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import phone from './phone/vitePlugin'
import pagesAhead from './scripts/pagesAhead.js'
import pageTexts from './scripts/pageTexts.js'
import service from './service/vitePlugin'

// Pages bring styles of their own, which come into the head and must have the last word.
const MOVE_UP =
  'const copy = this.cloneNode(); copy.onload = () => this.remove(); document.head.prepend(copy)'

/** The start picture is painted before the style sheet has come; the app's code still waits for it. */
const styleAfterPicture: Plugin = {
  name: 'style-after-picture',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const [link = ''] = html.match(/ *<link rel="stylesheet"[^>]*>\s/) ?? []
      const last = link.replace('<link ', `<link onload="${MOVE_UP}" `)
      return html.replace(link, '').replace('</body>', `${last}</body>`)
    },
  },
}

/** vue-i18n looks a name up in all of Vue, which would keep every part of it in the release. */
const vueInParts: Plugin = {
  name: 'vue-in-parts',
  apply: 'build',
  transform(code, id) {
    if (!id.includes('/vue-i18n/dist/')) return undefined
    const inParts = code.replace(/if \(key in Vue\) \{[^}]+\}\s*else/, '')
    if (inParts === code) this.warn('does its look-up in another way now')
    return { code: inParts, map: null }
  },
}

/** Phones from before 2022 drop whatever says "dvh", and with it the room of pages and sheets: `--dvh` has what they know. */
const heightOnOlderPhones = {
  postcssPlugin: 'height-on-older-phones',
  Declaration(declaration: { prop: string; value: string }) {
    if (declaration.prop === '--dvh') return
    declaration.value = declaration.value.replace(/([\d.]+)dvh\b/g, 'calc($1 * var(--dvh))')
  },
}

// "production" is the release; "trial" is the same build with the stand-in of the phone, for the browser tests.
export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    pageTexts(),
    pagesAhead(),
    vueInParts,
    styleAfterPicture,
    service(),
    ...(mode === 'production' ? [] : [phone()]),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: {
    __VUE_I18N_LEGACY_API__: false,
    __VUE_I18N_FULL_INSTALL__: false,
    __INTLIFY_PROD_DEVTOOLS__: false,
    // src/core/messages/readTexts.ts knows all that our texts hold.
    __INTLIFY_DROP_MESSAGE_COMPILER__: true,
    __VUE_OPTIONS_API__: false,
  },
  css: { postcss: { plugins: [heightOnOlderPhones] } },
  server: { host: '127.0.0.1', port: 5173 },
  preview: { host: '127.0.0.1', port: 4173 },
  build: {
    outDir: mode === 'trial' ? 'dist-trial' : 'dist',
    target: 'es2022',
    cssTarget: ['chrome94', 'ios15'],
    manifest: true,
    // Android packages leave out folders that begin with a dot.
    license: { fileName: 'licenses.md' },
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: 'index', tags: ['$initial'], priority: 1 },
            // One file of what a third of the pages need comes sooner than dozens of small ones.
            { name: 'shared', test: /[\\/]src[\\/].*\.(ts|vue)/, minShareCount: 12 },
          ],
        },
      },
      // src/ui/common.ts only names some modules, which would leave them to the pages that use them.
      treeshake: { moduleSideEffects: [{ test: /[\\/]src[\\/]/, sideEffects: true }] },
    },
  },
}))
