import { readdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'

/** Removes the oldest files of a folder until the others take no more room than that. */
export async function keepNewest(folder: string, mostBytes: number) {
  const files: { file: string; size: number; mtimeMs: number }[] = []
  for (const name of await readdir(folder)) {
    const file = join(folder, name)
    const info = await stat(file).catch(() => undefined) // it has just got its name
    if (info?.isFile()) files.push({ file, size: info.size, mtimeMs: info.mtimeMs })
  }
  let bytes = 0
  for (const { file, size } of files.sort((a, b) => b.mtimeMs - a.mtimeMs)) {
    bytes += size
    if (bytes > mostBytes) await rm(file, { force: true })
  }
}
