import { Hono } from 'hono'
import type { Env } from '../answers'
import { accounts } from './accounts'
import { configurations } from './configuration'
import { ping } from './ping'
import { uploads } from './uploads'

/** Everything under "/api". A new subject gets a file beside this one and a line here. */
export const api = new Hono<Env>().route('/', ping).route('/', configurations).route('/', accounts).route('/', uploads)
