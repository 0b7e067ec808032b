import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { DictionaryFile } from './DictionaryFile'
import { searchFile } from './fileNames'
import { TenseTable } from './TenseTable'
import { search, tense } from './tables'
import { WordTable } from './WordTable'

/** The dictionary's index: what a search reads. */
export class DictSearchDB extends DictionaryFile {
  readonly wordTable = new WordTable(this)
  readonly tenseTable = new TenseTable(this)

  constructor(files: DatabaseFiles, surroundings: Surroundings, password?: string) {
    super(
      files,
      {
        tag: 'DictSearchDB',
        name: searchFile,
        password,
        assetVersion: 4,
        tables: [search, tense],
      },
      surroundings,
    )
  }

  /** Reads the index that every search needs once, so that the first letters typed needn't wait for it. */
  protected override async prepare() {
    await super.prepare()
    await this.files.use(this.key, (database) => database.run('SELECT max(frq) FROM search INDEXED BY search_nocase'))
  }
}
