import { readFileSync, rmSync } from 'node:fs'
import { findBrowser } from './browser.js'
import { installPackages, root, run } from './install.js'

const steps = {
  Format: ['prettier', '--check', '--log-level=warn', '.'],
  Lint: ['eslint', '.', '--max-warnings=0'],
  Types: ['vue-tsc', '--noEmit'],
  Texts: ['node', 'scripts/texts.js'],
  Rules: [
    'vitest',
    'run',
    '--reporter=default',
    '--reporter=json',
    '--outputFile.json=test-results/rules.json',
  ],
  Build: ['vite', 'build', '--logLevel=warn'],
  Sizes: ['node', 'scripts/sizes.js'],
  'Build for the roads': ['vite', 'build', '--mode=trial', '--logLevel=warn'],
  Roads: ['playwright', 'test'],
}

installPackages()
if (!findBrowser() && !run('npx', ['playwright', 'install', 'chromium'])) process.exit(1)
rmSync(`${root}/test-results`, { recursive: true, force: true })

const failed = []
for (const [name, [command, ...args]] of Object.entries(steps)) {
  console.log(`\n== ${name}`)
  const started = Date.now()
  if (!run('npx', [command, ...args])) failed.push(name)
  console.log(`${name}: ${((Date.now() - started) / 1000).toFixed(1)} s`)
}

if (failed.length) console.log(`\nFailed: ${failed.join(', ')}`)
const read = (file) => JSON.parse(readFileSync(`${root}/test-results/${file}`, 'utf8'))
const rules = read('rules.json')
const roads = read('roads.json').stats
console.log(
  `\ntests: ${rules.numPassedTests + roads.expected} passed, ${rules.numFailedTests + roads.unexpected} failed`,
)
process.exit(failed.length ? 1 : 0)
