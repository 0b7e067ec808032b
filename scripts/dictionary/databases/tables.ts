import { search, tense, translation, words } from '#/data/databases/dictionary/tables'
import type { DatabaseFile } from '../files.ts'
import type { Entry } from '../words/entries.ts'
import type { Contents } from './database.ts'
import { idOf } from './idOf.ts'
import { languageOf } from './languages.ts'

/** The app takes a missing list for "none". */
const listOrNull = (list: readonly unknown[] | undefined) => (list?.length ? list : null)

function searchContents(entries: Entry[]): Contents {
  const headwords = entries.map((entry) => ({
    dictId: idOf(entry.word),
    name: entry.name,
    description: entry.english || null,
    frq: entry.frequency,
  }))
  // The most frequent base word comes first: "left" leads to leave. A word has several forms, so it isn't unique here.
  const forms = entries.flatMap(({ name, forms }) =>
    forms.map(([tenseWord, tenseType]) => ({ word: name, tenseWord, tenseType })),
  )
  return {
    tables: [
      { table: search, rows: headwords },
      { table: tense, rows: forms },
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
      entry.synonyms.length || entry.antonyms.length ? { s: typed(entry.synonyms), a: typed(entry.antonyms) } : null,
    phrases: english(entry.phrases),
    exampleSentences: english(entry.examples),
    updateTime: 1,
  }))
  return { tables: [{ table: words, rows }], version: 1 }
}

function languageContents(entries: Entry[], code: string): Contents {
  const { define, translate } = languageOf(code)
  // Without a translation it is one blank, which the pages hide: an empty text would make them ask the server for it
  // again and again. For the same reason the definition is the English one then.
  const pairs = (list: readonly (readonly [string, string?])[]) =>
    listOrNull(list.map(([s, chinese]) => ({ s, t: (chinese && translate(chinese)) || ' ' })))
  const rows = entries.map((entry) => ({
    dictId: idOf(entry.word),
    description: define(entry) || entry.english || ' ',
    phrases: pairs(entry.phrases),
    exampleSentences: pairs(entry.examples),
    updateTime: 1,
  }))
  return { tables: [{ table: translation, rows }], version: 2 }
}

export function contentsOf({ kind, language = '' }: DatabaseFile, entries: Entry[]) {
  if (kind === 'search') return searchContents(entries)
  return kind === 'word' ? wordContents(entries) : languageContents(entries, language)
}
