import { fileURLToPath } from 'node:url'

const root = new URL('../../', import.meta.url)

/** Where the app's own assets lie, its starter files among them. */
export const starterFolder = fileURLToPath(new URL('public/assets/db/', root))
/** Where the local backend finds what the app downloads. */
export const downloadFolder = fileURLToPath(new URL('generated/dictionary/', root))
