import { readFileSync } from 'node:fs'
import { correct } from './corrections'
import { improve } from './improve'

/** Shows what the rules would change in files with one right sentence a line: `npx tsx backend/language/measure.ts FILE …` */
const isWhole = process.argv.includes('--spelling')
for (const file of process.argv.slice(2).filter((name) => !name.startsWith('--'))) {
  const sentences = readFileSync(file, 'utf8').trim().split('\n')
  const changed = sentences.flatMap((sentence) => {
    const { text, changes } = isWhole ? improve(sentence) : correct(sentence)
    return text === sentence
      ? []
      : [`${sentence}\n  ${changes.map(({ wrong, right }) => `${wrong} → ${right}`).join('; ')}`]
  })
  for (const line of changed) console.log(line)
  console.log(`${file}: ${changed.length} of ${sentences.length} changed`)
}
