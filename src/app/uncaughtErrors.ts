import { logHandle } from '#/base/log'

/** Where every error ends that nobody caught: it is kept in the log, and the app goes on. */
export function handleUncaught(exception: unknown) {
  logHandle(exception, 'Uncaught app exception')
}

/** The console of the built app stays silent, so the browser must not write them there itself. */
export function catchUncaughtErrors() {
  window.addEventListener('error', (event) => {
    // Only says that a list measures its rows once more in the next frame.
    if (event.message.startsWith('ResizeObserver loop')) return event.preventDefault()
    handleUncaught(event.error ?? event.message)
    if (import.meta.env.PROD) event.preventDefault()
  })
  window.addEventListener('unhandledrejection', (event) => {
    handleUncaught(event.reason)
    if (import.meta.env.PROD) event.preventDefault()
  })
}
