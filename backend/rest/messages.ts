/*
 * Shows the learner's inbox, which lives in the hosted project. Each route turns into one question
 * there, asked with the learner's own token, and the rows are returned in the app's page format.
 * Errors from there arrive in onError.
 */
import { type Context, Hono } from 'hono'
import { answer, type Env, refuse } from '../answers'
import { HostedError } from '../hosted/Hosted'

const usualPageSize = 20
const largestPageSize = 100

/** Asks the hosted project as the learner, whose session comes with the request: so nobody reads what others get. */
const ask = (c: Context<Env>, path: string, body?: object) =>
  c.var.hosted.ask(path, body, { token: /^Bearer (.+)$/.exec(c.req.header('authorization') ?? '')?.[1] ?? 'none' })

/**
 * An id marks one message as read, null all of them.
 */
const readAll = async (c: Context<Env>, id: number | null) =>
  answer(c, { success: await ask(c, '/rest/v1/rpc/read_notifications', { p_id: id }) })

/**
 * Up to 18 digits, like the route patterns below, which fits a 64-bit integer.
 */
const isNumber = (text = '') => /^\d{1,18}$/.test(text)

/** The learners' inbox. */
export const messages = new Hono<Env>()
  .basePath('/api/v1/notifications')
  .onError((error, c) => {
    // A 401 from the hosted project becomes the app's own code 4001. Everything else is passed on.
    if (error instanceof HostedError && error.status === 401) return refuse(c, 4001)
    throw error
  })
  .get('/', async (c) => {
    const { lastListId, pageSize } = c.req.query()
    const size = Math.min(Number(pageSize) || usualPageSize, largestPageSize)
    // One row more than the page tells whether there is a next one: 21 rows for a size of 20.
    const query = new URLSearchParams({ select: '*', order: 'id.desc', limit: String(size + 1) })
    // Ids run downwards, so the next page holds those below the last one seen. Anything but digits
    // is ignored and gives the first page.
    if (isNumber(lastListId)) query.set('id', `lt.${lastListId}`)
    const rows: object[] = await ask(c, `/rest/v1/my_notifications?${query}`)
    return answer(c, { records: rows.slice(0, size), page: { isHaveNext: rows.length > size } })
  })
  .get('/unread-count', async (c) =>
    answer(c, { unread_count: await ask(c, '/rest/v1/rpc/count_unread_notifications', {}) }),
  )
  .put('/read-all', (c) => readAll(c, null))
  .get('/:id{\\d{1,18}}', async (c) => {
    // The project answers with a list, and an empty one leaves row undefined.
    const [row] = await ask(c, `/rest/v1/my_notifications?select=*&id=eq.${c.req.param('id')}`)
    return row ? answer(c, row) : refuse(c, 404, 'There is no such message.')
  })
  .put('/:id{\\d{1,18}}/read', (c) => readAll(c, Number(c.req.param('id'))))
