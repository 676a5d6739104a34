import { fileURLToPath, URL } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import phone from './phone/vitePlugin'
import pageTexts from './scripts/pageTexts.js'
import service from './service/vitePlugin'

// "production" is the release; "trial" is the same build with the stand-in of the phone, for the browser tests.
export default defineConfig(({ mode }) => ({
  plugins: [vue(), pageTexts(), service(), ...(mode === 'production' ? [] : [phone()])],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: {
    __VUE_I18N_LEGACY_API__: false,
    __VUE_I18N_FULL_INSTALL__: false,
    __INTLIFY_PROD_DEVTOOLS__: false,
    __VUE_OPTIONS_API__: true,
  },
  server: { host: '127.0.0.1', port: 5173 },
  preview: { host: '127.0.0.1', port: 4173 },
  build: {
    outDir: mode === 'trial' ? 'dist-trial' : 'dist',
    target: 'es2022',
    manifest: true,
    chunkSizeWarningLimit: 1500,
  },
}))
