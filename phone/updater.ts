import { definePlugin, emit } from './bridge'

/** Loads and installs newer versions of the app, or fails to: `phone.updater.next = 'broken'`. */
export const updater = {
  next: 'complete' as 'complete' | keyof typeof PROBLEMS,
  /** How long a download takes, in milliseconds. */
  duration: 4000,
  /** A download that somebody cancels goes on. */
  refusesCancel: false,
  /** Whether the app may install packages, and what the merchant decides on the system's page. */
  mayInstall: true,
  allowsInSettings: true,
  /** How often the system's installer has opened. */
  installerOpened: 0,
}

const PROBLEMS = {
  interrupted: 'NETWORK',
  full: 'NO_SPACE',
  broken: 'CHECKSUM_MISMATCH',
  foreign: 'PACKAGE_MISMATCH',
} as const

const failure = (code: string) => Object.assign(new Error(code), { code })
const pause = (time: number) => new Promise((done) => setTimeout(done, time))
const report = (progress: object) => emit('TarvoUpdate', 'progress', progress)

const STEPS = 20
let download: 'none' | 'running' | 'cancelled' = 'none'

definePlugin('TarvoUpdate', {
  canInstall: () => ({ allowed: updater.mayInstall }),

  openInstallSettings: async () => {
    await pause(300)
    updater.mayInstall = updater.allowsInSettings
    return { allowed: updater.mayInstall }
  },

  download: async ({ size }: { size: number }) => {
    if (download !== 'none') throw failure('BUSY')
    download = 'running'
    try {
      for (let step = 1; step <= STEPS; step++) {
        await pause(updater.duration / STEPS)
        if (download !== 'running') throw failure('CANCELLED')
        if (step > STEPS / 2 && (updater.next === 'interrupted' || updater.next === 'full'))
          throw failure(PROBLEMS[updater.next])
        report({ loaded: Math.round((size * step) / STEPS) })
      }
      report({ phase: 'verifying' })
      await pause(updater.duration / 5)
      if (updater.next !== 'complete') throw failure(PROBLEMS[updater.next])
    } finally {
      download = 'none'
    }
  },

  cancel: () => {
    if (updater.refusesCancel) throw failure('UNKNOWN')
    if (download === 'running') download = 'cancelled'
  },

  install: async () => {
    if (!updater.mayInstall) throw failure('INSTALL_NOT_ALLOWED')
    await pause(300)
    updater.installerOpened++
  },
})
