import { Table } from '#/data/databases/engine/Table'

/** The format of the dictionary's files, for the app and for `scripts/dictionary`, which builds them. */

/** The headwords with their short definitions and frequencies. */
export const search = new Table(
  'search',
  { id: 'INTEGER PRIMARY KEY', dictId: 'TEXT UNIQUE', name: 'TEXT UNIQUE', description: 'TEXT', frq: 'INTEGER' },
  { search_nocase: 'name COLLATE NOCASE, frq' },
)

/** The inflected forms of the headwords. A word has one row for each form. */
export const tense = new Table(
  'tense',
  { id: 'INTEGER PRIMARY KEY', word: 'TEXT', tenseWord: 'TEXT', tenseType: 'TEXT' },
  { tense_word: 'word', tense_form: 'tenseWord' },
)

const sentences = {
  associates: 'JSON',
  phrases: 'JSON',
  exampleSentences: 'JSON',
  nativeExampleSentences: 'JSON',
} as const

/** The full entries of the headwords. */
export const words = new Table(
  'words',
  {
    id: 'INTEGER PRIMARY KEY',
    dictId: 'TEXT UNIQUE',
    word: 'TEXT UNIQUE',
    syllable: 'TEXT',
    phonetic: 'JSON',
    tags: 'JSON',
    relatedWords: 'JSON',
    ...sentences,
    updateTime: 'INTEGER',
    status: 'TEXT',
  },
  { words_nocase: 'word COLLATE NOCASE' },
)

/** The entries in one of the learners' languages. */
export const translation = new Table('translation', {
  id: 'INTEGER PRIMARY KEY',
  dictId: 'TEXT UNIQUE',
  description: 'TEXT',
  ...sentences,
  updateTime: 'INTEGER',
})
