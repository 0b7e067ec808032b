import { unzipSync } from 'fflate'
import { FileError } from './FileError'

interface UnzippedFile {
  readonly name: string
  readonly data: Uint8Array<ArrayBuffer>
}

/**
 * The files of an archive, unpacked one after the other; folders and what a system hides in archives are left out. It
 * goes by the archive's own directory: read as a stream, an archive without sizes in its headers can end a file early.
 */
export function* unzip(archive: Uint8Array): Generator<UnzippedFile> {
  const names = new Set<string>()
  const unpack = (filter: (file: { name: string }) => boolean) => {
    try {
      return unzipSync(archive, { filter })
    } catch (error) {
      throw new FileError('damaged', `The archive can't be read: ${error}`)
    }
  }
  unpack(({ name }) => {
    if (isUsable(name)) names.add(name)
    return false
  })
  if (names.size === 0) throw new FileError('damaged', 'The archive holds no file')
  for (const name of names) if (leavesFolder(name)) throw new FileError('damaged', `A file outside its folder: ${name}`)
  for (const name of names) {
    const data = unpack((file) => file.name === name)[name]
    if (data) yield { name, data: data as Uint8Array<ArrayBuffer> }
  }
}

const isUsable = (name: string) =>
  !name.startsWith('__MACOSX/') && !name.endsWith('/') && !name.slice(name.lastIndexOf('/') + 1).startsWith('.')

const leavesFolder = (name: string) =>
  name.includes('\\') || name.split('/').some((part) => part === '' || part === '.' || part === '..')
