// Runs before the other scripts of package.json and installs packages when they are missing or stale. What else one needs
// stands on its command line: `dictionary` builds the dictionary files, `browser` gets those that the tests drive,
// `bench` installs the benchmark's packages. It may use nothing but Node's own modules.
import { join } from 'node:path'
import ensureBrowsers from './browser.mjs'
import { ensureDictionary } from './dictionary/ensure.mjs'
import { install } from './install.mjs'
import { locked } from './locked.mjs'

const root = join(import.meta.dirname, '..')
const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node.js 20.19 or newer is needed; this is ${process.version}.`)
  process.exit(1)
}

const needs = process.argv.slice(2)
try {
  await locked(async () => {
    install(root)
    if (needs.includes('dictionary')) ensureDictionary()
    if (needs.includes('bench')) install(join(root, 'scripts/bench'), true)
  })
  if (needs.includes('browser')) await ensureBrowsers()
} catch (error) {
  // What failed has said why.
  console.error(`The set-up isn't finished; the next start goes on with it. ${error.message}`)
  process.exitCode = 1
}
