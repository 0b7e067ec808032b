import {
  addBreadcrumb,
  type Breadcrumb,
  type BrowserOptions,
  breadcrumbsIntegration,
  captureEvent,
  captureException,
  init,
} from '@sentry/browser'
import { AppPackageInfo } from '#/model/config/AppPackageInfo'
import type { CrashClient } from './CrashReports'
import { filterSentryHttpClient5xx } from './filterSentryHttpClient5xx'

/** Uncaught errors are handed over by the app itself; the others tell of addresses with the learner's words in them. */
const unwanted = ['GlobalHandlers', 'HttpContext', 'Breadcrumbs']

/** Pages and requests carry what the learner looks for behind the "?". */
function withoutQueries(breadcrumb: Breadcrumb): Breadcrumb {
  const data = Object.entries(breadcrumb.data ?? {}).map(([name, value]) => [
    name,
    ['url', 'from', 'to'].includes(name) ? String(value).split('?')[0] : value,
  ])
  return { ...breadcrumb, data: Object.fromEntries(data) }
}

export function configureSentryOptions(options: BrowserOptions) {
  const { appName, appVersion, buildNumber } = AppPackageInfo
  Object.assign(options, {
    tracesSampleRate: 1.0,
    profileSessionSampleRate: 1.0,
    debug: false,
    environment: 'production',
    dataCollection: { userInfo: false, cookies: false, httpHeaders: false, httpBodies: [], urlQueryParams: false },
    normalizeDepth: 6, // the counts of the word books lie deep
    enhanceFetchErrorMessages: 'report-only',
    release: `${appName}@${appVersion}+${buildNumber}`,
    integrations: (usual) => [
      ...usual.filter(({ name }) => !unwanted.includes(name)),
      breadcrumbsIntegration({ dom: false }),
    ],
    beforeBreadcrumb: withoutQueries,
    beforeSend: (event, hint) => filterSentryHttpClient5xx(event, hint, { addBreadcrumb }),
  } satisfies BrowserOptions)
}

/** The client of the crash-report service. */
export function startSentry(dsn: string): CrashClient {
  const options: BrowserOptions = { dsn }
  configureSentryOptions(options)
  init(options)
  return { addBreadcrumb, captureEvent, captureException }
}
