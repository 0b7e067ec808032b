import { join } from 'node:path'
import { readSettings } from '../settings'

export const root = join(import.meta.dirname, '..')

try {
  process.loadEnvFile(join(root, '.env')) // keeps what the environment has already
} catch {
  // There needn't be such a file.
}

/** The same settings with which the app is built. */
export const settings = readSettings(process.env)
