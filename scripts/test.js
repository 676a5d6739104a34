import { readFileSync, rmSync } from 'node:fs'
import { findBrowser } from './browser.js'
import { installPackages, root, run, runAside } from './install.js'

const sideBySide = {
  Format: ['prettier', '--check', '--log-level=warn', '.'],
  Lint: ['eslint', '.', '--max-warnings=0'],
  Types: ['vue-tsc', '--noEmit'],
  Texts: ['node', 'scripts/texts.js'],
  Build: ['vite', 'build', '--logLevel=warn'],
  'Build for the roads': ['vite', 'build', '--mode=trial', '--logLevel=warn'],
}
const inTurn = {
  Sizes: ['node', 'scripts/sizes.js'],
  Rules: [
    'vitest',
    'run',
    '--reporter=default',
    '--reporter=json',
    '--outputFile.json=test-results/rules.json',
  ],
  Roads: ['playwright', 'test'],
}

installPackages()
if (!findBrowser() && !run('npx', ['playwright', 'install', 'chromium'])) process.exit(1)
rmSync(`${root}/test-results`, { recursive: true, force: true })

const failed = []

const begun = Object.entries(sideBySide).map(([name, command]) => [name, runAside('npx', command)])
for (const [name, ending] of begun) {
  console.log(`\n== ${name}`)
  const { succeeded, output, seconds } = await ending
  if (!succeeded) failed.push(name)
  console.log(`${output}${name}: ${seconds.toFixed(1)} s`)
}

for (const [name, command] of Object.entries(inTurn)) {
  console.log(`\n== ${name}`)
  const started = Date.now()
  if (!run('npx', command)) failed.push(name)
  console.log(`${name}: ${((Date.now() - started) / 1000).toFixed(1)} s`)
}

if (failed.length) console.log(`\nFailed: ${failed.join(', ')}`)
const read = (file) => JSON.parse(readFileSync(`${root}/test-results/${file}`, 'utf8'))
const rules = read('rules.json')
const roads = read('roads.json').stats
console.log(
  `\ntests: ${rules.numPassedTests + roads.expected + roads.flaky} passed, ${rules.numFailedTests + roads.unexpected} failed`,
)
process.exit(failed.length ? 1 : 0)
