import type { Preferences } from '#/platform/Preferences'
import { FileMetadata } from './FileMetadata'

const key = (path: string) => `file_metadata_${path}`
/** An older form: the date alone. */
const olderKey = (path: string) => `file_modified_${path}`

/** Remembers which version of its server's file each file on the phone is. */
export class FileVersions {
  constructor(private readonly preferences: Pick<Preferences, 'get' | 'getJson' | 'setJson' | 'remove'>) {}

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
