import { execSync } from 'node:child_process'
import { join, relative } from 'node:path'
import react from '@vitejs/plugin-react'
import { Features } from 'lightningcss'
import { defineConfig, type Plugin } from 'vite'
import packageFile from './package.json' with { type: 'json' }
import { fastStart } from './scripts/fastStart.ts'
import { olderDirections } from './scripts/olderDirections.ts'
import { ownScripts } from './scripts/ownScripts.ts'
import { serviceWorker } from './scripts/serviceWorker.ts'
import { sizes } from './scripts/sizes.ts'
import { steadyImports } from './scripts/steadyImports.ts'
import { settings } from './settings.ts'

/** Counts up with every commit, as the build numbers of the phone's package do. */
function buildNumber() {
  try {
    return execSync('git rev-list --count HEAD', { stdio: ['ignore', 'pipe', 'ignore'] })
      .toString()
      .trim()
  } catch {
    return '1' // not a git checkout
  }
}

/** Texts and pictures aren't modules, so the development server wouldn't tell open pages that they have changed. */
const livePublicFiles: Plugin = {
  name: 'live-public-files',
  handleHotUpdate({ file, server }) {
    if (relative(server.config.publicDir, file).startsWith('..')) return
    server.ws.send({ type: 'full-reload' })
    return []
  },
}

const root = import.meta.dirname.replaceAll('\\', '/')
const sources = `${root}/src`

/**
 * What few learners open in their first minutes has a script for each subject: the folders of the same name, and whatever
 * only they need. The phone fetches them in this order, after the script of all other pages.
 */
const subjects = {
  articles: /\/(articles|libraries)\//,
  share: /\/(share|picture)\//,
  coach: /\/(coach|chat)\//,
  account: /\/account\//,
  developer: /\/developer\//,
}
/** The project itself may lie in a folder of such a name. */
const isOf = (names: RegExp) => (id: string) => names.test(id.replace(root, ''))
const isCommonPage = (id: string) =>
  id.startsWith(sources) &&
  !/(sentry|sensors)Client|\?raw$/.test(id) &&
  !Object.values(subjects).some((names) => isOf(names)(id))

export default defineConfig({
  plugins: [
    react(),
    livePublicFiles,
    fastStart(),
    olderDirections(),
    ownScripts(),
    steadyImports(),
    serviceWorker(Object.keys(subjects)),
    sizes(),
  ],
  resolve: { alias: { '#': join(import.meta.dirname, 'src') } },
  define: {
    __SETTINGS__: JSON.stringify(settings),
    __VERSION__: JSON.stringify(packageFile.version),
    __BUILD_NUMBER__: JSON.stringify(buildNumber()),
  },
  worker: { format: 'es', rolldownOptions: { checks: { pluginTimings: false } } },
  // One sheet serves all: the palette follows an element's own colour scheme, and mirrored parts their own direction.
  css: { lightningcss: { exclude: Features.LightDark | Features.DirSelector } },
  build: {
    target: ['chrome111', 'firefox140', 'safari18'], // see src/app/olderBrowsers.ts
    chunkSizeWarningLimit: 2000,
    reportCompressedSize: false,
    rolldownOptions: {
      treeshake: {
        // Else an `index.ts` would bring all that it names into the first script.
        moduleSideEffects: (id) => !(id.startsWith(sources) && /\.tsx?$/.test(id) && !/main\.tsx$/.test(id)),
      },
      checks: { pluginTimings: false }, // says nothing but that the machine is busy
      output: {
        // One script for the first screen, one for all common pages, which follows at once, and one for each other subject: a
        // hundred small ones keep a slow phone busy for seconds. The clients of services that few builds use stay apart.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 2 },
            { name: 'pages', test: isCommonPage, priority: 1 },
            ...Object.entries(subjects).map(([name, names]) => ({ name, test: isOf(names) })),
          ],
        },
      },
    },
  },
})
