import { createRequire } from 'node:module'
import { soundsOf } from './sounds.ts'

const { hyphenateSync }: { hyphenateSync(text: string, options: object): string } = createRequire(import.meta.url)(
  'hyphen/en-us',
)

/** "In-ter-est". Hyphenation leaves out some breaks, so it counts only when it has as many parts as the word has vowels. */
export function syllablesOf(word: string) {
  const vowels = soundsOf(word)?.match(/\d/g)?.length ?? 0
  if (vowels < 2 || !/^[a-z]{4,}$/.test(word)) return
  const parts = hyphenateSync(word, { hyphenChar: '-', minWordLength: 4 })
  return parts.split('-').length === vowels ? parts : undefined
}
