/*
 * Relays everything under this route to the hosted project: plain requests by forward, the
 * realtime socket by a second socket whose messages are copied both ways. The socket route has to
 * stand before the catch-all, which would otherwise take its request.
 */
import { upgradeWebSocket } from '@hono/node-server'
import { type Context, Hono } from 'hono'
import type { WSContext } from 'hono/ws'
import type { WebSocket } from 'ws'
import type { Env } from '../answers'

/**
 * Cutting off the origin keeps the query: /data/rest/v1/x?id=1 becomes /rest/v1/x?id=1.
 */
const pathOf = (c: Context) => c.req.url.slice(new URL(c.req.url).origin.length).replace(/^\/data/, '')

/** The hosted project, which has an address of its own elsewhere. */
export const data = new Hono<Env>()
  .get(
    '/realtime/v1/websocket',
    upgradeWebSocket((c: Context<Env>) => {
      const opening = c.var.hosted.openSocket(pathOf(c))
      // Each event waits for the same promise, so messages that arrive before the far socket is
      // open are held back and then sent in order. If it can't be opened, the near one is closed.
      const pass = (near: WSContext, run: (far: WebSocket) => void) => void opening.then(run, () => near.close())
      return {
        onOpen: (_, near) =>
          pass(near, (far) => far.on('message', (text) => near.send(String(text))).on('close', () => near.close())),
        onMessage: ({ data }, near) => pass(near, (far) => far.send(String(data))),
        onClose: (_, near) => pass(near, (far) => far.close()),
      }
    }),
  )
  .all('/*', async (c) => {
    // A Request with the method GET or HEAD throws when it is given a body.
    const body = ['GET', 'HEAD'].includes(c.req.method) ? undefined : await c.req.arrayBuffer()
    const request = new Request(c.req.url, { method: c.req.method, headers: c.req.raw.headers, body })
    return c.var.hosted.forward(pathOf(c), request)
  })
