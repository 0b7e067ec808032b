import { renameSync, writeFileSync } from 'node:fs'

/** Writes a file anew. After a crash it holds the old content or the new one, never half of it. */
export function replaceFile(file: string, content: string | Uint8Array, options: { readonly mode?: number } = {}) {
  writeFileSync(`${file}.new`, content, options)
  renameSync(`${file}.new`, file)
}
