import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { describeAnswers } from './answers.ts'
import { describeBooks, examBooks, fileName, generalBooks } from './books.ts'

/** The official command line tool reads a long statement for hours. */
const rowsPerStatement = 100

/** Adds what is new and changes what differs. */
function upsert(table: string, rows: readonly object[], touch = ''): string {
  const columns = Object.keys(rows[0] ?? {})
  const of = (name: string) => columns.map((column) => `${name}.${column}`).join(', ')
  let sql = ''
  for (let start = 0; start < rows.length; start += rowsPerStatement) {
    const part = JSON.stringify(rows.slice(start, start + rowsPerStatement))
    sql += `insert into public.${table} as known (${columns})
select ${columns} from json_populate_recordset(null::public.${table}, $rows$${part}$rows$)
on conflict (id) do update set (${columns}) = row(${of('excluded')})${touch}
where (${of('known')}) is distinct from (${of('excluded')});
`
  }
  return sql
}

/** The published word books: a list of words for each, and the SQL that fills their tables in the hosted backend. */
export function writeCatalogue(folder: string): string[] {
  const { categories, books: rows } = describeBooks()
  const sql = [
    upsert('glossary_book_categories', categories),
    upsert('glossary_books', rows, ', updated_at = now()'),
    upsert('glossary_word_options', describeAnswers(), ', updated_at = now()'),
  ]
  writeFileSync(join(folder, 'catalogue.sql'), sql.join(''))
  const books = [...examBooks, ...generalBooks]
  for (const book of books) writeFileSync(join(folder, fileName(book)), JSON.stringify({ result: book.words }))
  return ['catalogue.sql', ...books.map(fileName)]
}
