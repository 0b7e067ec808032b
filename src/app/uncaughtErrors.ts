import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { AppRatingPromptService } from '#/model/telemetry/AppRatingPromptService'
import { CrashReports } from '#/model/telemetry/CrashReports'

/**
 * When the learner last left the page. Firefox breaks off all that is on its way, such as code or the first words, and leaves
 * only then, so what fails in that time is no fault. Links to other apps look like leaving, too, and the page stays.
 */
let leftAt = -Infinity
const leavingMs = 3000

/** Where every error ends that nobody caught: it is logged and reported, and the app goes on. */
export function handleUncaught(services: Services, exception: unknown) {
  logHandle(exception, 'Uncaught app exception')
  if (services.get(Clock).ticks() - leftAt < leavingMs) return
  services.get(AppRatingPromptService).markSessionHadError()
  void services.get(CrashReports).captureException(exception)
}

/** The console of the built app stays silent, so the browser must not write them there itself. */
export function catchUncaughtErrors(services: Services) {
  window.addEventListener('beforeunload', () => {
    leftAt = services.get(Clock).ticks()
  })
  window.addEventListener('error', (event) => {
    // Only says that a list measures its rows once more in the next frame.
    if (event.message.startsWith('ResizeObserver loop')) return event.preventDefault()
    handleUncaught(services, event.error ?? event.message)
    if (import.meta.env.PROD) event.preventDefault()
  })
  window.addEventListener('unhandledrejection', (event) => {
    handleUncaught(services, event.reason)
    if (import.meta.env.PROD) event.preventDefault()
  })
}
