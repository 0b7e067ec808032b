import { readFileSync } from 'node:fs'

let state = 1

/** Looks random and is the same in every run. */
function random() {
  state = (state * 48_271) % 2_147_483_647
  return state / 2_147_483_647
}

const pick = (words: readonly string[]) => words[Math.floor(random() * words.length)] ?? ''

/** Real words and pairs of them, so that beginnings are as frequent as in a dictionary. */
export function makeHeadwords(count: number): string[] {
  const lines = readFileSync(new URL('../dictionary/hand/entries.jsonl', import.meta.url), 'utf8')
    .trim()
    .split('\n')
  const words = lines.map((line) => String(JSON.parse(line).word))
  const headwords = new Set(words)
  while (headwords.size < count) headwords.add(`${pick(words)} ${pick(words)}`)
  return [...headwords]
}

/** What a learner has typed at some moment. */
export const makePrefixes = (headwords: readonly string[], count: number): string[] =>
  Array.from({ length: count }, () => pick(headwords).slice(0, 1 + Math.floor(random() * 8)))
