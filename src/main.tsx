import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { teachOlderBrowsers } from '#/app/olderBrowsers'
import { RootView } from '#/app/RootView'
import { StartFailedPage } from '#/app/StartFailedPage'
import { createServices } from '#/app/services'
import { openFirstPage, prepare, startServices } from '#/app/startUp'
import { catchUncaughtErrors, handleUncaught } from '#/app/uncaughtErrors'
import { ServicesContext } from '#/base/react'
import { Device } from '#/platform/Device'
import { eraseDevice } from '#/platform/eraseDevice'
import '#/ui/theme/base.css'

const place = document.getElementById('app')
if (!place) throw new Error('index.html has no place for the app')
// What breaks while drawing ends where all other errors do.
const root = createRoot(place, { onUncaughtError: reportError, onCaughtError: reportError })

const services = createServices()
catchUncaughtErrors(services)
// Opening the first page changes the address, so look at it before.
const { pathname, search, hash } = services.get(Device).address

function show(view: React.ReactNode) {
  root.render(
    <StrictMode>
      <ServicesContext value={services}>{view}</ServicesContext>
    </StrictMode>,
  )
}

async function reset() {
  try {
    await eraseDevice()
  } finally {
    services.get(Device).restart() // what another tab still uses stays
  }
}

async function start() {
  try {
    await teachOlderBrowsers()
    await prepare(services)
  } catch (exception) {
    handleUncaught(services, exception)
    show(<StartFailedPage onRetry={start} onReset={reset} />)
    return
  }
  openFirstPage(services, pathname + search + hash)
  show(<RootView />)
  startServices(services)
}

void start()
