import { readFileSync } from 'node:fs'

/** Definitions in Japanese, by English word in lower case. */
export function readJapanese() {
  const lines = readFileSync(new URL('../open/japanese.tsv', import.meta.url), 'utf8')
    .trim()
    .split('\n')
  return new Map(
    lines.map((line) => {
      const [word = '', definition = ''] = line.split('\t')
      // The app would take a further "word." in a line for a part of speech.
      const parts = definition.split(' | ').filter((part) => !/[a-z]\./i.test(part.replace(/^\S+/, '')))
      return [word, parts.join('\n')]
    }),
  )
}
