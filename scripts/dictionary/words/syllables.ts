import { createRequire } from 'node:module'
import { soundsOf } from './sounds.ts'

const { hyphenateSync }: { hyphenateSync(text: string, options: object): string } = createRequire(import.meta.url)(
  'hyphen/en-us',
)

/**
 * "In-ter-est", by the word. Hyphenation leaves out some breaks, so it counts only when it has as many parts as the word has
 * vowels. Asked for each word by itself, the package takes three times as long.
 */
export function findSyllables(words: readonly string[]): ReadonlyMap<string, string> {
  const countVowels = (word: string) => soundsOf(word)?.match(/\d/g)?.length ?? 0
  const long = words.filter((word) => /^[a-z]{4,}$/.test(word) && countVowels(word) > 1)
  const hyphenated = hyphenateSync(long.join(' '), { hyphenChar: '-', minWordLength: 4 }).split(' ')
  return new Map(
    long.flatMap((word, at): [string, string][] => {
      const parts = hyphenated[at] ?? ''
      return parts.split('-').length === countVowels(word) ? [[word, parts]] : []
    }),
  )
}
