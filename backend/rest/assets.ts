import { join } from 'node:path'
import { type Context, Hono } from 'hono'
import { getMimeType } from 'hono/utils/mime'
import type { Env } from '../answers'
import { sendFile, sendStored } from '../files/sendFile'
import { root } from '../settings'

const below = (start: string, c: Context) => c.req.path.slice(start.length)

/** The policies, which the configuration places here. */
const policies = ['/privacy.html', '/user_protocol.html']

/** What a learner has sent shows within pages, but is no page itself: under the app's own address, all would believe it. */
export const harmless = (name: string) => {
  const isPage = !/^(audio|video|image)\/(?!svg)/.test(getMimeType(name) ?? '')
  return { 'content-security-policy': 'sandbox', ...(isPage && { 'content-disposition': 'attachment' }) }
}

/** Files to download: what learners sent, and what the project's scripts made. */
export const assets = new Hono<Env>()
  .on('GET', policies, async (c) => (await sendFile(c, join(root, 'public'), below('/assets-host', c))) ?? c.notFound())
  .on('GET', ['/uploads/*', '/voice-samples/*'], async (c) => {
    const name = below('/assets-host/', c)
    return (await sendStored(c, await c.var.files.find(name), harmless(name))) ?? c.notFound()
  })
  .get('/*', async (c) => (await sendFile(c, join(root, 'generated'), below('/assets-host', c))) ?? c.notFound())
