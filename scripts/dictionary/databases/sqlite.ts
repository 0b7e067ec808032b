import initialise from '@evolu/sqlite-wasm'

Object.assign(globalThis, { sqlite3ApiConfig: { warn() {} } }) // hushes a notice about a file system that Node lacks

export const sqlite = await initialise()
