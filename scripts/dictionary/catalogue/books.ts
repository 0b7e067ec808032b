import { readFileSync } from 'node:fs'
import { inEnglish, inSimplified, inTraditional } from './texts.ts'

/** A line of `books.jsonl` and `exam-books.jsonl`. */
export interface Book {
  name: string
  nameZh: string
  category: string
  /** May be empty. */
  subcategory: string
  /** May say "{count}" for the number of words. */
  description: string
  descriptionZh: string
  words: string[]
}

const readBooks = (file: string): Book[] =>
  readFileSync(new URL(`../hand/${file}.jsonl`, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))

/** For the exams that learners take in China. */
export const examBooks = readBooks('exam-books')
export const generalBooks = readBooks('books')

/** Of every other exam, learners know these words. */
const basicExams = ['Zhongkao', 'Gaokao', 'CET-4']

/** What learners of the exams' books look up in their first days. */
export const firstExamWords = new Set(
  examBooks.flatMap(({ name, words }) => (basicExams.includes(name) ? words : words.slice(0, 100))),
)

export const fileName = ({ name }: Book) =>
  `${name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/-$/, '')}.json`

const categoryNames: Record<string, string> = {
  Everyday: '日常生活',
  'At home': '居家',
  'Out and about': '出门在外',
  'Body and mind': '身心健康',
  'Work and study': '工作与学习',
  'At school': '校园',
  'At work': '职场',
  'Step by step': '循序渐进',
  'Say it right': '说得自然',
  Exams: '考试',
}
/** The order of the ids, which must stay as they are. A new category comes last here, wherever it is shown. */
const categoryNumbers = Object.keys(categoryNames)

interface Category {
  id: number
  name: string
  lang: string
  parent_id: number | null
  sort: number
}

/** The rows for learners of one dictionary language. Each language has its own thousand of category ids. */
function describe(lang: string, firstId: number, books: readonly Book[], choose = inEnglish) {
  const categories = new Map<string, Category>()
  const idOf = (name: string, parent_id: number | null): number => {
    const id = firstId + categoryNumbers.indexOf(name)
    const sort = firstId + categories.size
    if (!categories.has(name))
      categories.set(name, { id, name: choose(name, categoryNames[name] ?? name), lang, parent_id, sort })
    return id
  }
  const rows = books.map((book, sort) => {
    const category = idOf(book.category, null)
    return {
      id: `${fileName(book).replace('.json', '')}-${lang}`,
      lang,
      name: choose(book.name, book.nameZh),
      description: choose(book.description, book.descriptionZh).replace('{count}', String(book.words.length)),
      word_count: book.words.length,
      file_path: `/word-books/${fileName(book)}`,
      category_id: book.subcategory ? idOf(book.subcategory, category) : category,
      sort,
    }
  })
  return { categories: [...categories.values()], rows }
}

/** The published books and their categories, once for each dictionary language. */
export function describeBooks() {
  const all = [
    describe('zh_CN', 1000, [...examBooks, ...generalBooks], inSimplified),
    describe('zh_TW', 2000, [...examBooks, ...generalBooks], inTraditional),
    describe('en_US', 3000, generalBooks),
    describe('ja', 4000, generalBooks),
  ]
  return { categories: all.flatMap(({ categories }) => categories), books: all.flatMap(({ rows }) => rows) }
}
