import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { languageOf } from '../../scripts/dictionary/databases/languages'
import { handWritten } from '../../scripts/dictionary/words/handWritten'
import { MapOfLists } from '../../scripts/dictionary/words/MapOfLists'
import { root } from '../settings'

/** A line of `books.jsonl`. */
interface Book {
  name: string
  nameZh: string
  category: string
  /** May be empty. */
  subcategory: string
  description: string
  descriptionZh: string
  words: string[]
}

const categoryNames: Record<string, string> = {
  Everyday: '日常生活',
  'At home': '居家',
  'Out and about': '出门在外',
  'Body and mind': '身心健康',
  'Work and study': '工作与学习',
  'At school': '校园',
  'At work': '职场',
  'Step by step': '循序渐进',
  'Say it right': '说得地道',
}

const toTraditional = languageOf('zh_TW').translate
const inSimplified = (_: string, chinese: string) => chinese
const inTraditional = (_: string, chinese: string) => toTraditional(chinese) ?? chinese
const inEnglish = (english: string) => english

/** The dictionary languages with a catalogue. */
const languages = { zh_CN: inSimplified, zh_TW: inTraditional, en_US: inEnglish, ja: inEnglish }

/** The books and their categories, once for each language. */
function describeBooks(books: readonly Book[]) {
  const categories: { id: number; name: string; lang: string; parent_id: number | null; sort: number }[] = []
  const rows = Object.entries(languages).flatMap(([lang, choose], at) => {
    const ids = new Map<string, number>()
    const categoryOf = (name: string, parent: string): number => {
      const known = ids.get(name)
      if (known) return known
      const id = (at + 1) * 1000 + ids.size
      ids.set(name, id)
      const parent_id = parent ? categoryOf(parent, '') : null
      categories.push({ id, name: choose(name, categoryNames[name] ?? name), lang, parent_id, sort: id })
      return id
    }
    return books.map((book, sort) => {
      const parent = categoryOf(book.category, '')
      return {
        id: `${fileName(book)}-${lang}`,
        lang,
        name: choose(book.name, book.nameZh),
        description: choose(book.description, book.descriptionZh),
        word_count: book.words.length,
        file_path: `/word-books/${fileName(book)}.json`,
        category_id: book.subcategory ? categoryOf(book.subcategory, book.category) : parent,
        sort,
      }
    })
  })
  return { categories, rows }
}

const fileName = ({ name }: Book) =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/-$/, '')

interface Meaning {
  readonly word: string
  readonly partOfSpeech: string
  readonly english: string
  readonly chinese: string
}

function meaningOf(word: string): Meaning {
  const { en = '', zh = '' } = handWritten.get(word.toLowerCase()) ?? {}
  const [english = '', chinese = ''] = [en, zh].map((text) => text.split('\n')[0])
  return { word, partOfSpeech: chinese.split(' ')[0] ?? '', english, chinese }
}

const partsOf = ({ chinese }: Meaning) => chinese.replace(/^\S+ /, '').split(/[；，]/)

/** Each word among three others that are used alike but mean something else. */
function describeOptions(books: readonly Book[]) {
  const words = [...new Set(books.flatMap((book) => book.words))].map(meaningOf)
  const alike = new MapOfLists<string, Meaning>()
  for (const meaning of words) alike.add(meaning.partOfSpeech, meaning)
  return words.flatMap((meaning, at) => {
    const own = new Set(partsOf(meaning))
    const sameKind = alike.get(meaning.partOfSpeech) ?? []
    const group = sameKind.length > 30 ? sameKind : words
    const start = group.indexOf(meaning)
    const others: Meaning[] = []
    // At a distance, since neighbours often go together: a test that shows "door" and "window" is easy to see through.
    for (let step = 1; others.length < 3 && step < group.length; step++) {
      const other = group[(start + step * 7) % group.length]
      if (other && !others.includes(other) && !partsOf(other).some((part) => own.has(part))) others.push(other)
    }
    const choices = others.toSpliced(at % 4, 0, meaning)
    return Object.entries({ zh_CN: inSimplified, zh_TW: inTraditional, all: inEnglish }).map(([lang, choose]) => ({
      id: `${meaning.word}-${lang}`,
      word: meaning.word,
      lang,
      options: choices.map(({ word, english, chinese }) => ({
        word,
        definition: choose(english, chinese),
        correct: word === meaning.word,
      })),
    }))
  })
}

/** Adds new rows and changes those that differ. */
function upsert(table: string, rows: readonly object[], touched = ''): string {
  const columns = Object.keys(rows[0] ?? {})
  const listed = (prefix: string) => columns.map((column) => `${prefix}.${column}`).join(', ')
  return `insert into public.${table} as known (${columns})
select ${columns} from json_populate_recordset(null::public.${table}, $rows$${JSON.stringify(rows)}$rows$)
on conflict (id) do update set (${columns}) = row(${listed('excluded')})${touched}
where (${listed('known')}) is distinct from (${listed('excluded')});
`
}

/** Written in one step, and only when it says something new. */
function write(file: string, text: string) {
  if (existsSync(file) && readFileSync(file, 'utf8') === text) return
  writeFileSync(`${file}.${process.pid}`, text)
  renameSync(`${file}.${process.pid}`, file)
}

/**
 * Makes the published word books as files that a hosted project takes in: the lists of words for its storage, and the SQL
 * for its tables, which is also the answer.
 */
export function makeCatalogue(): string {
  const books: Book[] = readFileSync(join(root, 'backend/seed/books.jsonl'), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))
  const folder = join(root, 'supabase/buckets/word-books')
  mkdirSync(folder, { recursive: true })
  for (const book of books) write(join(folder, `${fileName(book)}.json`), JSON.stringify({ result: book.words }))

  const { categories, rows } = describeBooks(books)
  const sql =
    upsert('glossary_book_categories', categories) +
    upsert('glossary_books', rows, ', updated_at = now()') +
    upsert('glossary_word_options', describeOptions(books), ', updated_at = now()')
  write(join(root, 'supabase/seed.sql'), sql)
  return sql
}
