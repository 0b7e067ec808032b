import { fileURLToPath } from 'node:url'

const root = new URL('../../', import.meta.url)

/** Where the app's own assets lie, its starter files among them. */
export const starterFolder = fileURLToPath(new URL('public/assets/db/', root))
/** Where the local backend finds what the app downloads. */
export const downloadFolder = fileURLToPath(new URL('generated/dictionary/', root))
/** The published word books, for the hosted backend and for download. */
export const catalogueFolder = fileURLToPath(new URL('generated/word-books/', root))
