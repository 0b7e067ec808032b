/** Lets the built app start without a network from the next time on. The development server changes too often for it. */
export async function keepAppOffline() {
  // Without it the app works all the same, only not offline; private windows refuse it.
  if (import.meta.env.PROD) await navigator.serviceWorker?.register('/sw.js').catch(() => {})
}
