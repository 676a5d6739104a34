// Measures a release on a slow phone with a weak signal: a benchmark for whoever works on the app, and no test.
import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { cpus, loadavg } from 'node:os'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { preview } from 'vite'
import { findBrowser } from './browser.js'
import { installPackages, root, run } from './install.js'

const ROUNDS = 5
const PROCESSOR = 4
const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 94_000 }

const mei = { username: 'mei.noodles', password: 'sovella-demo-1' }
const mall = { username: 'harbour.mall', password: 'sovella-demo-3' }
const tabs = '.tab-bar a'
const filters = '.filters button'
const pages = [
  { name: '/login', path: '/login', stands: 'form', touches: ['form input', 'form button'] },
  {
    name: '/',
    path: '/',
    as: mei,
    stands: 'main [role=img]',
    touches: ['[aria-haspopup=dialog]', '[role=option]', tabs],
  },
  {
    name: '/devices, a shop',
    path: '/devices',
    as: mei,
    stands: 'article',
    touches: [filters, tabs],
  },
  {
    name: '/devices, fifty',
    path: '/devices',
    as: mall,
    stands: 'article',
    touches: [filters, tabs],
  },
  {
    name: '/devices/schedule, a task for fifty',
    path: '/devices/schedule',
    as: mall,
    stands: 'article',
    touches: [
      '.schedules [type=checkbox] >> nth=0',
      '.ui-footer .ui-btn',
      '#nt-media',
      '.works button >> nth=0',
      '.tray .ui-btn',
      '.ui-footer [type=submit]',
      '[value=replace] >> nth=0',
      '[value=replace] >> nth=1',
    ],
  },
  {
    name: '/profile',
    path: '/profile',
    as: mall,
    stands: '.gallery img',
    touches: ['#profile-panel-products', '#profile-panel-ads', '.gallery .manage'],
  },
  {
    name: '/create/ai',
    path: '/create/ai',
    as: mei,
    stands: '.intent',
    touches: ['#creator-idea', '.intent >> nth=0', '.answer >> nth=0', '#creator-add'],
  },
  {
    name: '/create/template, a layout',
    path: '/create/template?key=layout--1',
    as: mei,
    stands: '.ui-footer .ui-btn',
    touches: [],
  },
  {
    name: '/create/canvas, a template',
    path: '/create/canvas?templateId=1',
    as: mei,
    stands: '.stage canvas',
    touches: ['.stage canvas', '.tools button >> nth=0'],
  },
  {
    name: '/billing',
    path: '/billing',
    as: mei,
    stands: '.slip',
    touches: ['fieldset label', '.more'],
  },
  {
    name: '/devices/updates, fifty',
    path: '/devices/updates',
    as: mall,
    stands: 'article',
    touches: ['.ui-strip button >> nth=1', '.ui-footer button', '.ui-footer .ui-btn >> nth=1'],
  },
]

installPackages()
if (!run('npx', ['vite', 'build', '--logLevel=warn'])) process.exit(1)

/** The preview sends files as they are; a server that merchants use compresses them. */
const compressed = {
  name: 'compressed',
  configurePreviewServer({ middlewares }) {
    middlewares.use((request, response, next) => {
      const [, type] = request.url.match(/^\/assets\/[^?]+\.(js|css|svg)$/) ?? []
      const isPage = request.headers.accept?.includes('text/html')
      if (!type && !isPage) return next()
      const file = isPage ? '/index.html' : request.url
      const types = { js: 'text/javascript', css: 'text/css', svg: 'image/svg+xml' }
      response.setHeader('content-type', isPage ? 'text/html' : types[type])
      response.setHeader('content-encoding', 'gzip')
      response.end(gzipSync(readFileSync(`${root}/dist${file}`)))
    })
  },
}

const server = await preview({ root, logLevel: 'error', plugins: [compressed], preview: { port: 0 } })
const address = `http://127.0.0.1:${server.httpServer.address().port}`
const browser = await chromium.launch({ executablePath: findBrowser() })

function watchTimes() {
  window.speed = { first: 0, largest: 0, wait: 0 }
  const watch = (type, note) =>
    new PerformanceObserver((list) => list.getEntries().forEach(note)).observe({
      type,
      buffered: true,
      durationThreshold: 16,
    })
  watch('paint', (entry) => (window.speed.first ||= entry.startTime))
  watch('largest-contentful-paint', (entry) => (window.speed.largest = entry.startTime))
  watch('event', (entry) => (window.speed.wait = Math.max(window.speed.wait, entry.duration)))
}

function keepSession({ accessToken, refreshToken, user }) {
  localStorage.setItem('access_token', accessToken)
  localStorage.setItem('refresh_token', refreshToken)
  localStorage.setItem('user_info', JSON.stringify(user))
}

function acceptTerms() {
  const consent = { version: 'HK-1.2', choice: 'accepted', acceptedAt: '2026-12-01T08:00:00.000Z' }
  localStorage.setItem('tarvo-legal-consent-v1', JSON.stringify(consent))
}

async function visit({ path, as, stands, touches }) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-HK',
    timezoneId: 'Asia/Hong_Kong',
    extraHTTPHeaders: { 'x-world': randomUUID() },
  })
  await context.addInitScript(watchTimes)
  await context.addInitScript(acceptTerms)
  if (as) {
    const answer = await context.request.post(`${address}/api/v1/auth/login`, { data: as })
    await context.addInitScript(keepSession, (await answer.json()).data)
  }

  const page = await context.newPage()
  const phone = await context.newCDPSession(page)
  await phone.send('Network.enable')
  await phone.send('Network.emulateNetworkConditions', LINE)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR })
  let bytes = 0
  phone.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  const opened = Date.now()
  await page.goto(address + path, { waitUntil: 'commit' })
  await page.locator(stands).first().waitFor()
  const ready = Date.now() - opened
  const weight = bytes

  await page.waitForFunction(() => !document.querySelector('#app[inert]'), null, { timeout: 30_000 })
  for (const touched of touches) {
    await page.locator(touched).last().tap()
    await page.waitForTimeout(1000)
  }
  const { first, largest, wait } = await page.evaluate(() => window.speed)
  await context.close()
  return [weight / 1000, first, largest, ready, wait]
}

const median = (values) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]

// `npm run speed /login` measures one page.
const [, , asked] = process.argv
const table = {}
const loads = []
const other = { name: asked, path: asked, as: mei, stands: 'main', touches: [] }
for (const page of asked ? [pages.find(({ path }) => path === asked) ?? other] : pages) {
  const rounds = []
  for (let round = 0; round < ROUNDS; round++) {
    rounds.push(await visit(page))
    loads.push(loadavg()[0])
  }
  const [weight, first, largest, ready, wait] = [0, 1, 2, 3, 4].map((index) =>
    Math.round(median(rounds.map((round) => round[index]))),
  )
  table[page.name] = {
    kB: weight,
    'first paint, ms': first,
    'largest paint, ms': largest,
    'page stands, ms': ready,
    'longest wait after a touch, ms': wait,
  }
}
console.table(table)
// Windows tells no load.
const load = Math.max(...loads)
console.log(
  `Up to ${load.toFixed(1)} tasks at once on ${cpus().length} cores.`,
  load > cpus().length / 2 ? 'This machine was busy: the times are longer than they would be alone.' : '',
)

await browser.close()
await server.close()
