import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** Runs a command in the project's folder; its output goes to the terminal. True when it succeeded. */
export function run(command, args, env = {}) {
  const options = {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true', ...env },
  }
  // npm and npx are scripts on Windows, which only a shell starts.
  return spawnSync(command, args, { ...options, shell: process.platform === 'win32' }).status === 0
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
