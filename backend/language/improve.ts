import { type Change, type Correction, correct, wrongPast } from './corrections'
import { spell } from './spelling'

/** A text without the mistakes that we are sure of, in spelling and grammar. */
export function improve(text: string, isAboutPast = false): Correction {
  const spelling: Change[] = []
  const spelt = text.replace(/(?<![\w'’])[a-z]+(?![\w'’])/g, (wrong) => {
    const right = wrong.search(wrongPast) < 0 ? spell(wrong) : undefined
    if (right) spelling.push({ wrong, right, reason: '拼写' })
    return right ?? wrong
  })
  const isCurly = spelt.includes('’') // which the rules aren't
  const { text: plain, changes } = correct(spelt.replaceAll('’', "'"), isAboutPast)
  return { text: isCurly ? plain.replace(/(?<=\w)'/g, '’') : plain, changes: [...spelling, ...changes] }
}
