import type { DatabaseFile } from '../files.ts'
import type { Entry } from '../words/entries.ts'
import type { Table } from './database.ts'
import { idOf } from './idOf.ts'
import { languageOf } from './languages.ts'

interface Contents {
  tables: Table[]
  indexes: string[]
  /** That of the tables, as the app numbers it. */
  version: number
}

/** The app takes a missing list for "none". */
const listOrNull = (list: readonly unknown[] | undefined) => (list?.length ? JSON.stringify(list) : null)

function searchContents(entries: Entry[]): Contents {
  const search = entries.map((entry) => ({
    dictId: idOf(entry.word),
    name: entry.name,
    description: entry.english,
    frq: entry.frequency,
  }))
  // The most frequent base word comes first: "left" leads to leave. A word has several forms, so it isn't unique here.
  const tense = entries.flatMap(({ name, forms }) =>
    forms.map(([tenseWord, tenseType]) => ({ word: name, tenseWord, tenseType })),
  )
  return {
    tables: [
      {
        name: 'search',
        columns: ['dictId TEXT UNIQUE', 'name TEXT UNIQUE', 'description TEXT', 'frq INTEGER'],
        rows: search,
      },
      { name: 'tense', columns: ['word TEXT', 'tenseWord TEXT', 'tenseType TEXT'], rows: tense },
    ],
    indexes: [
      'search_nocase ON search(name COLLATE NOCASE, frq)',
      'tense_word ON tense(word)',
      'tense_form ON tense(tenseWord)',
    ],
    version: 1,
  }
}

function wordContents(entries: Entry[]): Contents {
  const typed = (words: string[]) => words.map((w) => ({ w, t: '' }))
  const english = (pairs: readonly (readonly [string, string?])[]) => listOrNull(pairs.map(([s]) => ({ s })))
  const rows = entries.map((entry) => ({
    dictId: idOf(entry.word),
    word: entry.name,
    syllable: entry.syllables,
    phonetic: listOrNull(entry.phonetic),
    tags: listOrNull(entry.tags),
    relatedWords:
      entry.synonyms.length || entry.antonyms.length
        ? JSON.stringify({ s: typed(entry.synonyms), a: typed(entry.antonyms) })
        : null,
    phrases: english(entry.phrases),
    exampleSentences: english(entry.examples),
    updateTime: 1,
  }))
  const texts = 'syllable phonetic tags relatedWords associates phrases exampleSentences nativeExampleSentences'
  const columns = [
    'dictId TEXT UNIQUE',
    'word TEXT UNIQUE',
    ...texts.split(' ').map((name) => `${name} TEXT`),
    'updateTime INTEGER',
    'status TEXT',
  ]
  return {
    tables: [{ name: 'words', columns, rows }],
    indexes: ['words_nocase ON words(word COLLATE NOCASE)'],
    version: 1,
  }
}

function languageContents(entries: Entry[], code: string): Contents {
  const { define, translate } = languageOf(code)
  // Without a translation it is one blank, which the pages hide: an empty text would make them ask the server for it
  // again and again. For the same reason the definition is the English one then.
  const pairs = (list: readonly (readonly [string, string?])[]) =>
    listOrNull(list.map(([s, chinese]) => ({ s, t: (chinese && translate(chinese)) || ' ' })))
  const rows = entries.map((entry) => ({
    dictId: idOf(entry.word),
    description: define(entry) || entry.english,
    phrases: pairs(entry.phrases),
    exampleSentences: pairs(entry.examples),
    updateTime: 1,
  }))
  const texts = 'description associates phrases exampleSentences nativeExampleSentences'
  const columns = ['dictId TEXT UNIQUE', ...texts.split(' ').map((name) => `${name} TEXT`), 'updateTime INTEGER']
  return { tables: [{ name: 'translation', columns, rows }], indexes: [], version: 2 }
}

export function contentsOf({ kind, language = '' }: DatabaseFile, entries: Entry[]) {
  if (kind === 'search') return searchContents(entries)
  return kind === 'word' ? wordContents(entries) : languageContents(entries, language)
}
