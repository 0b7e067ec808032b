import { join } from 'node:path'
import { type Context, Hono } from 'hono'
import type { Env } from '../answers'
import { sendFile } from '../files'
import { root } from '../settings'

const below = (start: string, c: Context) => c.req.path.slice(start.length)

/** Files to download: what learners sent, and what the project's scripts made. */
export const assets = new Hono<Env>()
  .get('/uploads/*', async (c) => {
    // It may be shown, but not act as a part of the app.
    const headers = { 'content-security-policy': 'sandbox' }
    return (await sendFile(c, c.var.uploads.folder, below('/assets-host/uploads', c), headers)) ?? c.notFound()
  })
  .get('/*', async (c) => (await sendFile(c, join(root, 'generated'), below('/assets-host', c))) ?? c.notFound())
