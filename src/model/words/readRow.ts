import type { JsonObject } from '#/base/json'
import type { Row } from '#/data/databases/engine/Database'

const jsonColumns = [
  'phonetic',
  'tags',
  'relatedWords',
  'associates',
  'phrases',
  'exampleSentences',
  'nativeExampleSentences',
]

/** A row of the dictionary as the server would send it: the databases keep lists as JSON texts. */
export const readRow = (row: Row): JsonObject =>
  Object.fromEntries(
    Object.entries(row).map(([column, value]) => [
      column,
      jsonColumns.includes(column) && value !== null ? JSON.parse(String(value) || 'null') : value,
    ]),
  )
