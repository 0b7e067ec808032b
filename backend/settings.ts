import { join } from 'node:path'

export { settings } from '../settings'

export const root = join(import.meta.dirname, '..')
