import { readFileSync } from 'node:fs'

/** Reads a data file out of an installed package, whatever its "exports" allow. */
export const packageFile = (path: string, encoding: BufferEncoding = 'utf8') =>
  readFileSync(new URL(`../node_modules/${path}`, import.meta.url), encoding)

export const packageLines = (path: string, encoding?: BufferEncoding) => packageFile(path, encoding).split('\n')
