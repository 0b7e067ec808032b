import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { isInDictionary } from './knowledge'
import { countOf, findSimilar } from './wordCounts'

const { resolve } = createRequire(import.meta.url)

/** Collected by people who looked at each: "beatiful->beautiful", "addes->adds, added". */
const collected = join(dirname(resolve('@cspell/dict-en-common-misspellings')), 'dict/dict-en.json')
const [{ suggestWords }] = JSON.parse(readFileSync(collected, 'utf8')).dictionaryDefinitions as [
  { suggestWords: readonly string[] },
]
const misspellings = new Map(suggestWords.map((line) => line.split('->') as [wrong: string, right: string]))
/** What learners write besides, or what they mean where the list names several words. */
const ofLearners = new Map(
  `beautyful=beautiful buatiful=beautiful monney=money yestoday=yesterday yesteday=yesterday favorate=favorite
  favourate=favourite dilicious=delicious dilicous=delicious travling=travelling dinning=dining schoool=school studys=studies
  confidient=confident happpy=happy finaly=finally realy=really carefull=careful wensday=Wednesday happend=happened
  wich=which whitch=which mounth=month importent=important runing=running youre=you're dont=don't didnt=didn't
  doesnt=doesn't isnt=isn't fastly=fast
  nowdays=nowadays theirself=themselves theirselves=themselves hisself=himself`
    .split(/\s+/)
    .map((pair) => pair.split('=') as [wrong: string, right: string]),
)

/** "Studyed" */
function inRightPast(word: string): string | undefined {
  const past = word.replace(/(?<=[^aeiou])yed$/, 'ied')
  return past !== word && countOf(past) > 0 && countOf(word) === 0 ? past : undefined
}

/** In the subtitles. Rarer ones are seldom meant by a name: "Chanel" is no channel. */
const usualCount = 1300

/** The word that was meant, if it is sure which one. The first word of a sentence may be a name, such as "Chanel". */
export function spell(word: string, isFirst = false): string | undefined {
  if (word.length < (isFirst ? 6 : 4) || (isFirst && countOf(word) > 0)) return undefined
  const known = ofLearners.get(word) ?? inRightPast(word)
  if (known || isInDictionary(word)) return known
  const [first = '', ...others] = misspellings.get(word)?.split(', ') ?? []
  const isClear = others.every((other) => countOf(first) > 20 * countOf(other))
  const isUsual = countOf(first) > (isFirst ? usualCount : countOf(word) * 20)
  return first && isClear && isUsual ? first : undefined
}

/** Chinese words in Latin letters, such as "baozi", are no mistakes. */
const pinyin = /^(?:(?:[zcs]h?|[bpmfdtnlgkhjqxryw])?[aeiou]{1,3}(?:ng?)?){2,}$/

/** Not one word that anybody knows, and no Chinese name: somebody has only pressed the keys. */
export function isNonsense(text: string): boolean {
  const words = text.toLowerCase().match(/[a-z']+/g) ?? []
  return (
    words.length > 0 &&
    words.every(
      (word) =>
        word.length > 2 &&
        countOf(word) === 0 &&
        !isInDictionary(word) &&
        !misspellings.has(word) &&
        !pinyin.test(word),
    )
  )
}

/** A word like this one, for whoever asks for one that doesn't exist. */
export const guessWord = (word: string): string | undefined =>
  spell(word) ?? findSimilar(word, (other) => isInDictionary(other))
