import { availableParallelism } from 'node:os'
import { fileURLToPath, URL } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import pageTexts from './scripts/pageTexts.js'

export default defineConfig({
  plugins: [vue(), pageTexts()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    include: ['{src,service,phone,scripts}/**/*.test.{ts,js}'],
    environment: 'happy-dom',
    // Each file has a fresh window and fresh modules, without the cost of a process.
    pool: 'vmForks',
    // A single worker would run all files in one window.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    env: { TZ: 'UTC' },
    setupFiles: ['./tests/setup.ts'],
    // A busy machine is slow, not wrong.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
  },
})
