import { readSettings } from '../../settings.ts'

const environmentFile = new URL('../../.env', import.meta.url).pathname

/** Encrypts the search and the word file. The app reads the same setting when it is built. */
function readPassword() {
  try {
    process.loadEnvFile(environmentFile) // keeps what the environment has already
  } catch {
    // There needn't be such a file.
  }
  return readSettings(process.env).TAVRINO_DICTIONARY_PASSWORD
}

export const password = readPassword()
