/*
 * Maps the developer addresses to pages, each loaded through lazyPage and a dynamic import.
 * Opening one address thus need not bring in the code of the others. DeveloperPlace is exported
 * directly instead, so importing this module loads it at once.
 */
import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

export { DeveloperPlace } from './DeveloperPlace'

/**
 * The second argument names the export to take from the loaded module, so it must change together
 * with the component's name. The path stays a literal in the import, which lets the bundler find
 * the module and split it off.
 */
const ClickWheelSeekControlDemoPage = lazyPage(
  () => import('./ClickWheelSeekControlDemoPage'),
  'ClickWheelSeekControlDemoPage',
)
const CreateAudioTestPage = lazyPage(() => import('./CreateAudioTestPage'), 'CreateAudioTestPage')
const DevMainPage = lazyPage(() => import('./DevMainPage'), 'DevMainPage')
const IconShowcasePage = lazyPage(() => import('./IconShowcasePage'), 'IconShowcasePage')
const LogPage = lazyPage(() => import('./LogPage'), 'LogPage')
const NetworkDiagnosticsPage = lazyPage(() => import('./NetworkDiagnosticsPage'), 'NetworkDiagnosticsPage')
const R2UploadTestPage = lazyPage(() => import('./uploads/R2UploadTestPage'), 'R2UploadTestPage')
const RouteTestPage = lazyPage(() => import('./RouteTestPage'), 'RouteTestPage')
const TestPage = lazyPage(() => import('./TestPage'), 'TestPage')
const WebviewBridgeTestPage = lazyPage(() => import('./WebviewBridgeTestPage'), 'WebviewBridgeTestPage')

/**
 * Each entry creates its element when it is called, so building the table renders no page.
 */
export const developerRoutes: Routes = {
  '/dev': () => createElement(DevMainPage),
  '/dev/audio': () => createElement(CreateAudioTestPage),
  '/dev/icons': () => createElement(IconShowcasePage),
  '/dev/routes': () => createElement(RouteTestPage),
  '/dev/seek': () => createElement(ClickWheelSeekControlDemoPage),
  '/dev/test': () => createElement(TestPage),
  '/dev/uploads': () => createElement(R2UploadTestPage),
  '/dev/web': () => createElement(WebviewBridgeTestPage),
  '/log': () => createElement(LogPage),
  '/network-diagnostics': () => createElement(NetworkDiagnosticsPage),
}

// The build replaces this flag with a constant, so a production bundle can drop the branch
// together with its import. The route is added to the exported object while the module is
// evaluated, before an importer's own code can read the table.
if (import.meta.env.DEV) {
  const ComponentsPage = lazyPage(() => import('./ComponentsPage'), 'ComponentsPage')
  Object.assign(developerRoutes, { '/components': () => createElement(ComponentsPage) })
}
