/**
 * Fetches a large file of the app that isn't brought along when the app is installed. From then on it is there without a
 * network, too. Answers with its whole address, for workers.
 */
export async function keepFile(path: string): Promise<string> {
  const address = new URL(path, location.href).href
  if (!('caches' in globalThis)) return address // on a page without encryption
  const cache = await caches.open('kept-files') // where the service worker looks, too
  if (!(await cache.match(address))) await cache.add(address)
  return address
}
