import { join } from 'node:path'

import { settings } from '../settings'

export { settings }

export const root = join(import.meta.dirname, '..')

/** The hosted project that holds the learners' data. Not among the settings of the app: the secret key opens everything. */
export const hostedProject = () => {
  const { TAVRINO_DATA_URL: url, TAVRINO_DATA_SECRET: secretKey } = process.env
  return url && secretKey ? { url, secretKey, publicKey: settings.TAVRINO_DATA_KEY } : undefined
}
