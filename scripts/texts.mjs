// Adds or changes texts in the string tables, from a JSON object on standard input:
//   { "Imported %s words": { "zh_CN": "已导入 %s 个单词", "zh_TW": "已匯入 %s 個單字" } }
// A new text without "en" reads in English as its key does; `npm run check` names the languages that still lack it.
// Usage: npm run texts < file.json
import { mkdirSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const folder = join(import.meta.dirname, '../public/assets/l10n')
const additions = JSON.parse(readFileSync(0, 'utf8'))

const tables = {}
for (const [key, values] of Object.entries(additions))
  for (const [code, text] of Object.entries({ en: undefined, ...values })) {
    tables[code] ??= {}
    tables[code][key] = text
  }

const lock = join(folder, '.lock')
for (let attempt = 0; ; attempt++) {
  try {
    mkdirSync(lock)
    break
  } catch {
    if (attempt > 100) throw new Error(`Somebody else is writing the tables; if nobody is, delete ${lock}`)
    await new Promise((done) => setTimeout(done, 50))
  }
}
try {
  for (const [code, texts] of Object.entries(tables)) {
    const file = join(folder, `intl_${code}.json`)
    let table = {}
    try {
      table = JSON.parse(readFileSync(file, 'utf8'))
    } catch (error) {
      if (error.code !== 'ENOENT') throw error
    }
    for (const [key, text] of Object.entries(texts)) table[key] = text ?? table[key] ?? key
    const sorted = Object.fromEntries(Object.entries(table).sort(([a], [b]) => (a < b ? -1 : 1)))
    writeFileSync(file, `${JSON.stringify(sorted, null, 2)}\n`)
  }
} finally {
  rmdirSync(lock)
}
