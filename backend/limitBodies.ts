import type { Context, MiddlewareHandler } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { type Env, hasRoom, lengthOf, prefersChinese, refuseForToday, turnAway } from './answers'
import { askerOf, whoAsks } from './asking'
import { Intake } from './Intake'

/** In megabytes, with room to spare: what the app sends there at most. What is larger would only hold up all others. */
const largestBody = (c: Context) => {
  if (c.req.path.startsWith('/upload/')) return 64 // a part of a film
  const type = c.req.header('content-type') ?? ''
  if (type.startsWith('application/x-www-form-urlencoded')) return 0.25 // 20,000 letters, each as nine
  return type.startsWith('multipart/form-data') ? 52 : 2 // a document, or texts
}

const refuseSize = (c: Context) => turnAway(c, 413, prefersChinese(c) ? '发送的内容太大了。' : 'That is too large.')

/** Takes no more than there is room for, on the disk and in the memory. */
export const limitBodies = (): MiddlewareHandler<Env> => {
  const intake = new Intake(300e6)
  return async (c, next) => {
    const bytes = lengthOf(c)
    if (bytes === 0) return next()
    const maxSize = largestBody(c) * 1024 * 1024
    if (!hasRoom(c, whoAsks())) return refuseForToday(c)
    const limit = bodyLimit({ maxSize, onError: refuseSize })
    // Films are written as they come, and what learners learn is small.
    const isKept = bytes > 100_000 && bytes <= maxSize && !c.req.path.startsWith('/upload/')
    const refusal = await (isKept ? intake.take(whoAsks().network, bytes, async () => limit(c, next)) : limit(c, next))
    // Who only announces much, and sends nothing, would keep out all who share the network.
    if (c.env?.incoming?.complete) c.var.room.use(askerOf(c.req.raw, c.var.account), bytes)
    return refusal
  }
}

/** In bytes: whoever announces more isn't waited for. Node ends all others after five minutes. */
const mostUnwanted = 1e9

/**
 * Browsers read an answer only once they have sent everything. So what comes with a request that was refused is let in and
 * thrown away: on a slow line, the learner would see a broken connection instead of the reason.
 */
export const hearOut: MiddlewareHandler<Env> = async (c, next) => {
  await next()
  if (c.env?.incoming?.complete !== false || lengthOf(c) > mostUnwanted) return
  const { bodyUsed, body } = c.req.raw
  if (!bodyUsed && body && !body.locked) await body.pipeTo(new WritableStream()).catch(() => {}) // they may have left
}
