/*
 * Looks up the words of the command line in the search file, takes the ids found there to the word
 * file and the Chinese file, and prints the rows together. Only their positions tie the three
 * lists to each other.
 */
import { useDatabase } from './databases/database.ts'
import { readBuilt } from './databases/readBuilt.ts'
import { type DatabaseFile, downloads } from './files.ts'

/** Prints what the built files say of the words on the command line. */
const wanted = process.argv.slice(2)
const query = async (isWanted: (file: DatabaseFile) => boolean, sql: string) => {
  const file = downloads.find(isWanted)
  if (!file) throw new Error('There is no such file')
  return useDatabase(file, await readBuilt(file), (database) =>
    wanted.map((word) => database.selectObject(sql, [word])),
  )
}

const found = await query(
  ({ kind }) => kind === 'search',
  `SELECT *, (SELECT group_concat(tenseWord || ' ' || tenseType, ', ') FROM tense WHERE word = name) AS forms
     FROM search WHERE name = ?1 COLLATE NOCASE
     OR (name = (SELECT word FROM tense WHERE tenseWord = ?1 LIMIT 1)
       AND NOT EXISTS (SELECT 1 FROM search WHERE name = ?1 COLLATE NOCASE))`,
)
// The query reads this array at each call, so the ids must replace the words before the next two.
// A word without a row becomes "undefined", which keeps the later ones in position.
wanted.splice(0, wanted.length, ...found.map((row) => String(row?.dictId)))
const words = await query(({ kind }) => kind === 'word', 'SELECT * FROM words WHERE dictId = ?')
const chinese = await query(({ language }) => language === 'zh_CN', 'SELECT * FROM translation WHERE dictId = ?')

const hidden = ['id', 'dictId', 'word', 'updateTime', 'status']
for (const [at, row] of found.entries()) {
  // The array holds ids by now, so the word comes from argv, after Node and the script.
  console.log(row ? `\n${row.name}` : `\n${process.argv[at + 2]}: not in the dictionary`)
  for (const part of [row, words[at], chinese[at]])
    for (const [name, value] of Object.entries(part ?? {}))
      if (value !== null && !hidden.includes(name)) console.log(`  ${name}: ${String(value).replaceAll('\n', ' | ')}`)
}
