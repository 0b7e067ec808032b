import type { Preferences } from '#/platform/Preferences'
import { FileMetadata } from './FileMetadata'

const start = 'file_metadata_'
/** An older form: the date alone. */
const olderStart = 'file_modified_'
const key = (path: string) => start + path
const olderKey = (path: string) => olderStart + path

/** Remembers which version of its server's file each file on the phone is. */
export class FileVersions {
  constructor(private readonly preferences: Pick<Preferences, 'get' | 'getJson' | 'setJson' | 'remove' | 'keys'>) {}

  /** Of all files whose version is known. */
  get paths(): string[] {
    return this.preferences.keys().flatMap((name) => {
      const known = [start, olderStart].find((start) => name.startsWith(start))
      return known ? [name.slice(known.length)] : []
    })
  }

  getFileMetadata(path: string): FileMetadata | undefined {
    const date = this.preferences.get(olderKey(path))
    const older = date === undefined ? undefined : new FileMetadata(null, date)
    return FileMetadata.fromJson(this.preferences.getJson(key(path))) ?? older
  }

  saveFileMetadata(path: string, metadata: FileMetadata) {
    this.preferences.setJson(key(path), metadata)
  }

  remove(path: string) {
    this.preferences.remove(key(path))
    this.preferences.remove(olderKey(path))
  }
}
