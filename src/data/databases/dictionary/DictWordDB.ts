/*
 * Binds the words table to its own file, dict_word.db, whose bundled edition counts as version 1.
 * Installing, versions and clearing come from DictionaryFile, and dictTable sends its queries
 * through this same object.
 */
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { DictionaryFile } from './DictionaryFile'
import { DictTable } from './DictTable'
import { words } from './tables'

/** The dictionary's entries: what a word page shows. */
export class DictWordDB extends DictionaryFile {
  readonly dictTable = new DictTable(this)

  constructor(files: DatabaseFiles, surroundings: Surroundings, password?: string) {
    super(
      files,
      {
        tag: 'DictWordDB',
        name: 'dict_word.db',
        password,
        assetVersion: 1,
        tables: [words],
      },
      surroundings,
    )
  }
}
