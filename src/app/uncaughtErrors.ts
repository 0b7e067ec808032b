import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { AppRatingPromptService } from '#/model/telemetry/AppRatingPromptService'
import { CrashReports } from '#/model/telemetry/CrashReports'
import { LostPageError } from '#/ui/navigator'

/** Where every error ends that nobody caught: it is logged and reported, and the app goes on. */
export function handleUncaught(services: Services, exception: unknown) {
  logHandle(exception, 'Uncaught app exception')
  services.get(AppRatingPromptService).markSessionHadError()
  void services.get(CrashReports).captureException(exception)
}

/** The console of the built app stays silent, so the browser must not write them there itself. */
export function catchUncaughtErrors(services: Services) {
  let isLeft = false
  window.addEventListener('beforeunload', () => {
    isLeft = true
  })
  window.addEventListener('error', (event) => {
    // Only says that a list measures its rows once more in the next frame.
    if (event.message.startsWith('ResizeObserver loop')) return event.preventDefault()
    // Firefox breaks off what is on its way and leaves the page only then.
    if (isLeft && event.error instanceof LostPageError) return event.preventDefault()
    handleUncaught(services, event.error ?? event.message)
    if (import.meta.env.PROD) event.preventDefault()
  })
  window.addEventListener('unhandledrejection', (event) => {
    handleUncaught(services, event.reason)
    if (import.meta.env.PROD) event.preventDefault()
  })
}
