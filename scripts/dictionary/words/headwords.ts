import { readFileSync } from 'node:fs'
import { chineseFor, isOrdinary, isTranslated } from './chinese.ts'
import { commonWords, rankOf } from './ecdict.ts'
import { type Form, formsOf } from './forms.ts'
import { frequency } from './frequencies.ts'
import { handWritten } from './handWritten.ts'
import { unfit } from './unfit.ts'
import { sensesOf, wordnetWords } from './wordnet.ts'

export interface Headword {
  /** In lower case. */
  word: string
  /** As it is written. */
  name: string
  frequency: number
  forms: Form[]
  /** From open data. */
  chinese: string
}

const readWords = (file: string) =>
  new Set(
    readFileSync(new URL(`../hand/${file}.txt`, import.meta.url), 'utf8')
      .trim()
      .split('\n'),
  )

/** Names, abbreviations and misprints: "brent" is a goose, but whoever looks it up has read of somebody. */
const leftOut = readWords('left-out')
/** In no film and no newspaper, but in lessons, at the doctor's or on maps. */
const rare = readWords('rare')

/** WordNet counts the uses in a text that is 1/70 of the subtitles. */
const subtitlesPerUse = 70
const usesOf = (word: string) => sensesOf(word).reduce((sum, sense) => sum + sense.uses, 0)

/** "Said", "years" and "filmed" lead to say, year and film; "building" and "stranger" stay words of their own. */
function isOnlyAForm(form: string, type: Form[1], base: string) {
  const senses = sensesOf(form)
  if (form === base || handWritten.has(form) || frequency(form) > 10 * frequency(base)) return false
  if (!senses.length) return true
  if (!sensesOf(base).length && !handWritten.has(base)) return false
  const isRareAlone = usesOf(form) < 5 || (subtitlesPerUse * usesOf(form)) / (frequency(form) + 1) < 0.2
  const isAdjective = senses[0]?.partOfSpeech.startsWith('ad') ?? false
  return type === 's' || isRareAlone || ((type === 'r' || type === 't') && isAdjective)
}

/** Nobody looks for a trouser or a specie. */
const isRareSingular = (word: string, form: string) => form.startsWith(word) && frequency(form) > 10 * frequency(word)

/**
 * An expression is no more frequent than the rarest of its words. Those that nobody has written are often terms that a
 * single one of WordNet's texts repeats, such as "shipping fever"; and in none of its texts somebody goes to Las Vegas.
 */
function frequencyOfExpression(words: string) {
  const written = handWritten.get(words)
  const isName = /^([A-Z]\S*( |$))+$/.test(written?.word ?? '')
  const rarest = Math.min(...words.split(/[ -]/).map((word) => frequency(word) || Number.POSITIVE_INFINITY))
  if (rarest === Number.POSITIVE_INFINITY) return 0
  const estimate = (subtitlesPerUse * usesOf(words)) / (written ? 1 : 10)
  return Math.round(Math.min(rarest, Math.max(estimate, isName ? rarest / 10 : 0)))
}

/** Whether most learners know its parts, as in "maple syrup", but not in "alpha globulin". */
const isCommonExpression = (words: string, limit: number) =>
  words
    .replaceAll(/'s?(?![a-z])/g, '')
    .split(/[ -]/)
    .every((part) => frequency(part) > 1_000_000 / limit || rankOf(part) < limit)

/** Of WordNet's 150,000 words, most are met by specialists only: in no film and in no newspaper. */
function isMet(word: string): boolean {
  if (handWritten.has(word) || rare.has(word)) return true
  if (word.length < 3) return false // a symbol of chemists, or half a word of somebody who stutters
  if (usesOf(word) || rankOf(word) < Number.POSITIVE_INFINITY) return true
  if (/[ -]/.test(word)) return isCommonExpression(word, isTranslated(word) ? 20_000 : 3000)
  if (['', 's', 'd', 'ed', 'ing'].some((end) => frequency(word + end))) return true
  return /.ly$/.test(word) && isMet(word.slice(0, -2)) // whoever reads "loquacious" may read "loquaciously" as well
}

/** All words of the dictionary, the most frequent first. */
export function findHeadwords(): Headword[] {
  const names = new Map<string, string>()
  for (const word of wordnetWords())
    if (/^[a-z][a-z' .-]*$/.test(word) && isMet(word)) names.set(word, sensesOf(word)[0]?.name ?? word)
  for (const word of commonWords()) if (!names.has(word) && isOrdinary(word)) names.set(word, word)
  for (const [word, entry] of handWritten) names.set(word, entry.word)
  for (const [word, name] of names)
    if (!handWritten.has(word) && (unfit.test(word) || (name === word && leftOut.has(word)))) names.delete(word)

  const definitions = new Map(
    [...names].map(([word, name]) => [word, handWritten.get(word)?.zh ?? chineseFor(word, name)]),
  )
  for (const [word, chinese] of definitions) if (!chinese) names.delete(word)

  const forms = new Map([...names.keys()].map((word) => [word, formsOf(word, definitions.get(word))]))
  for (const [word, list] of forms) {
    for (const [form, type] of list) if (names.has(form) && isOnlyAForm(form, type, word)) names.delete(form)
  }
  // "Does" counts for do, not for doe.
  const owners = new Map<string, string>()
  for (const word of names.keys()) {
    for (const [form] of forms.get(word) ?? []) {
      const owner = owners.get(form)
      if (!names.has(form) && !(owner && frequency(owner) >= frequency(word))) owners.set(form, word)
    }
  }
  const headwords: Headword[] = []
  for (const [word, name] of names) {
    const chinese = definitions.get(word) ?? ''
    const list = forms.get(word) ?? []
    const own = new Set(list.map(([form]) => form).filter((form) => owners.get(form) === word))
    const sum = [word, ...own].reduce((total, form) => total + frequency(form), 0)
    // "Italians", as it stands in texts
    const written = list
      .filter(([form, type]) => type !== 's' || !names.has(form) || !isRareSingular(word, form))
      .map(([form, type]): Form => [form.startsWith(word) ? name + form.slice(word.length) : form, type])
    headwords.push({
      word,
      name,
      frequency: word.includes(' ') ? frequencyOfExpression(word) : sum,
      forms: written,
      chinese,
    })
  }
  return headwords.sort((a, b) => b.frequency - a.frequency)
}
