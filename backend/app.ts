import type { Server } from 'node:http'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono } from 'hono'
import type { Env } from './answers'
import { sendFile } from './files/sendFile'

/** Their names change with their content. What comes from `public/` lies in folders below. */
const hashed = /^\/assets\/[^/]+-[\w-]{8}\.\w+$/

/** They are shown at once as the browser has them, and looked at anew meanwhile. */
const pictures = /^\/assets\/(images|fonts)\//

/** The built app. Its pages have addresses of their own, which all begin with the same file. */
export const builtApp = (folder: string) =>
  new Hono<Env>().get('*', async (c) => {
    const { path } = c.req
    const isPage = !/\.\w+$/.test(path)
    const caching = hashed.test(path)
      ? 'max-age=31536000, immutable'
      : pictures.test(path) && 'max-age=60, stale-while-revalidate=604800'
    const found = isPage
      ? await sendFile(c, folder, '/index.html')
      : await sendFile(c, folder, path, caching ? { 'cache-control': caching } : {})
    return found ?? c.text('There is no such file.', 404)
  })

/** The app straight from its sources, changing in the open page as they do. */
export async function liveApp(server: Server) {
  process.env.NODE_ENV = 'development' // some machines set "production" for everything
  const { createServer } = await import('vite')
  const vite = await createServer({ server: { middlewareMode: true, ws: { server } } })
  const app = new Hono<Env>().all('*', (c) => {
    if (c.env.outgoing) vite.middlewares(c.env.incoming, c.env.outgoing)
    return RESPONSE_ALREADY_SENT
  })
  return { app, close: () => vite.close() }
}
