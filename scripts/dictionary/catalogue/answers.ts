import { handWritten } from '../words/handWritten.ts'
import { MapOfLists } from '../words/MapOfLists.ts'
import { isShared, meaningOf } from '../words/meaning.ts'
import { sensesOf } from '../words/wordnet.ts'
import { examBooks, generalBooks } from './books.ts'
import { inEnglish, inSimplified, inTraditional } from './texts.ts'

interface Meaning {
  word: string
  partOfSpeech: string
  /** By the language of the learner. */
  definitions: Record<string, string>
  /** The Chinese characters that tell what it means. */
  characters: ReadonlySet<string>
  synonyms: ReadonlySet<string>
}

const languages = { zh_CN: inSimplified, zh_TW: inTraditional, all: inEnglish }

function describe(word: string): Meaning {
  const { en, zh } = handWritten.get(word.toLowerCase()) ?? {}
  if (!en || !zh) throw new Error(`"${word}" is in a word book, but not among the entries written by hand`)
  const [english = '', chinese = ''] = [en, zh].map((text) => text.split('\n')[0])
  return {
    word,
    partOfSpeech: chinese.split(' ')[0] ?? '',
    definitions: Object.fromEntries(
      Object.entries(languages).map(([lang, choose]) => [lang, choose(english, chinese)]),
    ),
    characters: meaningOf(chinese),
    synonyms: new Set(sensesOf(word.toLowerCase()).flatMap(({ synonyms }) => synonyms)),
  }
}

/** Whether both could be right, or seem to be: 巨大的 and 庞大的, "begin" and "commence", "educate" and "education". */
const isClose = (one: Meaning, other: Meaning) =>
  isShared(one.characters, other.characters) ||
  one.synonyms.has(other.word) ||
  other.synonyms.has(one.word) ||
  isShared(one.synonyms, other.synonyms) ||
  one.word.slice(0, 4) === other.word.slice(0, 4)

/** Three words that are used alike but mean something else. */
function findOthers(meaning: Meaning, group: readonly Meaning[]): Meaning[] {
  const start = group.indexOf(meaning)
  const found: Meaning[] = []
  // At a distance, since neighbours in a book belong together: "door" and "gate" could both be right.
  for (let step = 1; found.length < 3 && step < group.length; step++) {
    const other = group[(start + step * 7) % group.length]
    if (other && ![meaning, ...found].some((one) => isClose(one, other))) found.push(other)
  }
  return found
}

/** The answers among which a learner chooses, for every word of the books in every language that has them. */
export function describeAnswers() {
  const general = new Set(generalBooks.flatMap((book) => book.words))
  const words = [...new Set([...general, ...examBooks.flatMap((book) => book.words)])].map(describe)
  const alike = new MapOfLists<string, Meaning>()
  for (const meaning of words) alike.add(meaning.partOfSpeech, meaning)
  return words.flatMap((meaning, at) => {
    const group = alike.get(meaning.partOfSpeech) ?? []
    const choices = findOthers(meaning, group.length > 30 ? group : words).toSpliced(at % 4, 0, meaning)
    const wanted = Object.keys(languages).filter((lang) => lang !== 'all' || general.has(meaning.word))
    return wanted.map((lang) => ({
      id: `${meaning.word}-${lang}`,
      word: meaning.word,
      lang,
      options: choices.map(({ word, definitions }) => ({
        word,
        definition: definitions[lang],
        correct: word === meaning.word,
      })),
    }))
  })
}
