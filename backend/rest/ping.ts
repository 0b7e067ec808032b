import { Hono } from 'hono'
import { answer, type Env } from '../answers'

/** Tells the app which host answers faster. */
export const ping = new Hono<Env>().get('/ping', (c) => answer(c, 'pong'))
