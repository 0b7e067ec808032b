import { settings } from '../../settings.ts'

/** Encrypts the search and the word file. The app reads the same setting when it is built. */
export const password = settings.TAVRINO_DICTIONARY_PASSWORD
