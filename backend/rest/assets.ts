import { join } from 'node:path'
import { type Context, Hono } from 'hono'
import encodeQR from 'qr'
import type { Env } from '../answers'
import { sendFile } from '../files'
import { root, settings } from '../settings'

const below = (start: string, c: Context) => c.req.path.slice(start.length)

/** The policies, which the configuration places here. */
const policies = ['/privacy.html', '/user_protocol.html']

/** What a learner has sent may be shown, but not act as a part of the app. */
export const harmless = { 'content-security-policy': 'sandbox' }

/** Files to download: what learners sent, and what the project's scripts made. */
export const assets = new Hono<Env>()
  .on('GET', policies, async (c) => (await sendFile(c, join(root, 'public'), below('/assets-host', c))) ?? c.notFound())
  .get('/contact.gif', (c) => {
    const picture = encodeQR(`mailto:${settings.TAVRINO_SUPPORT_EMAIL}`, 'gif', { scale: 8, border: 3 })
    return c.body(new Uint8Array(picture), 200, { 'content-type': 'image/gif' })
  })
  .get('/uploads/*', async (c) => {
    return (await sendFile(c, c.var.uploads.folder, below('/assets-host/uploads', c), harmless)) ?? c.notFound()
  })
  .get('/voice-samples/*', async (c) => {
    const place = below('/assets-host/voice-samples', c)
    return (await sendFile(c, c.var.voiceSamples.folder, place, harmless)) ?? c.notFound()
  })
  .get('/*', async (c) => (await sendFile(c, join(root, 'generated'), below('/assets-host', c))) ?? c.notFound())
