import { installPackages, run } from './install.js'

/** Builds the app as it is now and walks its roads; a word names those in whose file it stands. */
installPackages()
const isBuilt = run('npx', ['vite', 'build', '--mode=trial', '--logLevel=warn'])
process.exit(isBuilt && run('npx', ['playwright', 'test', ...process.argv.slice(2)]) ? 0 : 1)
