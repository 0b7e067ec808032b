import { join } from 'node:path'

import { settings } from '../settings'
import type { ModelAddress } from './language/modelServer'

export { settings }

export const root = join(import.meta.dirname, '..')
/** The tables, by the files that make them. */
export const migrations = join(root, 'supabase/migrations')

/**
 * The hosted project that holds the learners' data, and its Postgres. Not among the settings of the app: the secret key and
 * the password open everything.
 */
export const hostedProject = () => {
  const { TAVRINO_DATA_URL: url, TAVRINO_DATA_SECRET: secretKey, TAVRINO_DATABASE_URL: databaseUrl } = process.env
  if (!url && !secretKey) return undefined
  if (!url || !secretKey || !databaseUrl)
    throw new Error(
      'TAVRINO_DATA_URL, TAVRINO_DATA_SECRET and TAVRINO_DATABASE_URL go together: see docs/deployment.md',
    )
  return { url, secretKey, databaseUrl, publicKey: settings.TAVRINO_DATA_KEY }
}

/** A Postgres of one's own, which takes the place of the embedded one for everything. */
export const ownPostgres = () => process.env.TAVRINO_DATABASE_URL

/** Where the files lie that all API servers need: "project" is the storage of the hosted project, anything else a folder. */
export const placeOfFiles = () => process.env.TAVRINO_FILES

/** The server that sends e-mails. Its password is none of the app's business either. */
export const mailServer = () => {
  const { TAVRINO_MAIL_URL: url, TAVRINO_MAIL_FROM: from = settings.TAVRINO_SUPPORT_EMAIL } = process.env
  return url ? { url, from } : undefined
}

/** A server for language, by the names of its settings. Not among those of the app either, which would get the key. */
const languageServer = (name: 'CHAT' | 'HEARING'): ModelAddress | undefined => {
  const [url, model, key] = ['URL', 'MODEL', 'KEY'].map((part) => process.env[`TAVRINO_${name}_${part}`])
  return url && model ? { url, model, key } : undefined
}

export const languageServers = () => ({ chat: languageServer('CHAT'), hearing: languageServer('HEARING') })
