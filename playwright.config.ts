import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser.js'

const port = Number(process.env.ROADS_PORT ?? 4173)

export default defineConfig({
  testDir: 'tests/roads',
  outputDir: 'test-results/roads',
  fullyParallel: true,
  // More than that, and each waits for the others.
  workers: Math.min(6, Math.ceil(availableParallelism() * 0.75)),
  timeout: 45_000,
  // A road that needs its second try is named in the end.
  retries: 1,
  // A busy machine takes its time.
  expect: { timeout: 10_000 },
  reporter: [['list'], ['json', { outputFile: 'test-results/roads.json' }]],
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'en-US',
    timezoneId: 'Asia/Hong_Kong',
    reducedMotion: 'reduce',
    launchOptions: { executablePath: findBrowser() },
    trace: { mode: 'retain-on-failure', screenshots: false },
  },
  webServer: {
    command: `npx vite preview --mode trial --port ${port} --strictPort --bypass-lock`,
    env: { VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
    port,
    reuseExistingServer: !process.env.CI,
  },
})
