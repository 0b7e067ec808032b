import { Hono } from 'hono'
import type { Env } from '../answers'

/** The hosted project, which answers on an address of its own elsewhere. */
export const data = new Hono<Env>().all('/*', async (c) => {
  const { pathname, search } = new URL(c.req.url)
  const body = ['GET', 'HEAD'].includes(c.req.method) ? undefined : await c.req.arrayBuffer()
  const request = new Request(c.req.url, { method: c.req.method, headers: c.req.raw.headers, body })
  return c.var.hosted.forward(pathname.replace(/^\/data/, '') + search, request)
})
