import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const settings = {
  cwd: root,
  env: { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
  // npm and npx are scripts on Windows, which only a shell starts.
  shell: process.platform === 'win32',
}

/** Runs a command in the project's folder; its output goes to the terminal. True when it succeeded. */
export function run(command, args) {
  return spawnSync(command, args, { ...settings, stdio: 'inherit' }).status === 0
}

/** Runs a command beside others, and hands over its output when it has ended. */
export async function runAside(command, args) {
  const started = Date.now()
  const child = spawn(command, args, settings)
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (text) => (output += text))
  const [status] = await once(child, 'close')
  return { succeeded: status === 0, output, seconds: (Date.now() - started) / 1000 }
}

/** Installs the packages that package-lock.json names, unless they stand already. */
export function installPackages() {
  const stamp = `${root}/node_modules/.installed-for`
  const wanted = createHash('sha256')
    .update(readFileSync(`${root}/package-lock.json`))
    .digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  console.log('Installing packages …')
  if (!run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])) process.exit(1)
  writeFileSync(stamp, wanted)
}
