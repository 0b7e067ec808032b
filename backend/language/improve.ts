import { type Change, type Correction, correct, type Surroundings } from './corrections'
import { wrongPasts } from './mistakes/classes'
import { withoutPlurals } from './mistakes/nouns'
import { spell } from './spelling'

/** Words in small letters, and the first one of a sentence. No addresses, and no parts of "café" or "well-known". */
const words = /(?<![\p{L}\p{N}_'’./@-])(?:[a-z]+|(?<=^|[.!?]\s+)[A-Z][a-z]+)(?![\p{L}\p{N}_'’@/-]|\.\w)/gu
const upper = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** A text without the mistakes that we are sure of, in spelling and grammar. */
export function improve(text: string, surroundings?: Surroundings): Correction {
  const spelling: Change[] = []
  const spelt = text.replace(words, (wrong) => {
    const small = wrong.toLowerCase()
    // Of some, the rules know more.
    const meant = wrongPasts.has(small) || small in withoutPlurals ? undefined : spell(small, small !== wrong)
    if (!meant) return wrong
    const right = small === wrong ? meant : upper(meant)
    spelling.push({ wrong, right, reason: '拼写' })
    return right
  })
  const isCurly = spelt.includes('’') // which the rules aren't
  const { text: plain, changes } = correct(spelt.replaceAll('’', "'"), surroundings)
  if (spelling.length + changes.length === 0) return { text, changes }
  return { text: isCurly ? plain.replace(/(?<=\w)'/g, '’') : plain, changes: [...spelling, ...changes] }
}
