import { logInfo } from '#/base/log'
import type { DatabaseFiles, FileKey } from './DatabaseFiles'
import { DatabaseHolder } from './DatabaseHolder'
import type { Surroundings } from './Surroundings'

/** A file that nothing can bring back: a damaged one is kept under another name. */
export abstract class OnlyCopy extends DatabaseHolder {
  constructor(
    files: DatabaseFiles,
    key: FileKey,
    surroundings: Surroundings,
    private readonly clock: { now(): number },
  ) {
    super(files, key, surroundings)
  }

  protected async discard() {
    const copy = `${this.fileName}.damaged-${this.clock.now()}`
    await this.files.rename(this.fileName, copy)
    logInfo(`The damaged file is kept as ${copy}`, { tag: this.tag })
    await this.surroundings.lostOwnData()
  }
}
