import { handWritten } from '../words/handWritten.ts'
import { MapOfLists } from '../words/MapOfLists.ts'
import { books } from './books.ts'
import { inEnglish, inSimplified, inTraditional } from './texts.ts'

interface Meaning {
  word: string
  partOfSpeech: string
  english: string
  chinese: string
  /** Each on its own: 跑, 奔跑 ... */
  meanings: Set<string>
}

function meaningOf(word: string): Meaning {
  const { en, zh } = handWritten.get(word.toLowerCase()) ?? {}
  if (!en || !zh) throw new Error(`"${word}" is in a word book, but not among the entries written by hand`)
  const [english = '', chinese = ''] = [en, zh].map((text) => text.split('\n')[0])
  const [partOfSpeech = ''] = chinese.split(' ')
  return { word, partOfSpeech, english, chinese, meanings: new Set(chinese.replace(/^\S+ /, '').split(/[；，]/)) }
}

/** Three words that are used alike but mean something else. */
function findOthers(meaning: Meaning, group: readonly Meaning[]): Meaning[] {
  const start = group.indexOf(meaning)
  const found: Meaning[] = []
  // At a distance, since neighbours in a book belong together: "door" and "gate" could both be right.
  for (let step = 1; found.length < 3 && step < group.length; step++) {
    const other = group[(start + step * 7) % group.length]
    if (!other || found.includes(other)) continue
    if (![...other.meanings].some((text) => meaning.meanings.has(text))) found.push(other)
  }
  return found
}

/** The answers among which a learner chooses, for every word of the books in every language of definitions. */
export function describeAnswers() {
  const words = [...new Set(books.flatMap((book) => book.words))].map(meaningOf)
  const alike = new MapOfLists<string, Meaning>()
  for (const meaning of words) alike.add(meaning.partOfSpeech, meaning)
  return words.flatMap((meaning, at) => {
    const group = alike.get(meaning.partOfSpeech) ?? []
    const choices = findOthers(meaning, group.length > 30 ? group : words).toSpliced(at % 4, 0, meaning)
    return Object.entries({ zh_CN: inSimplified, zh_TW: inTraditional, all: inEnglish }).map(([lang, choose]) => ({
      id: `${meaning.word}-${lang}`,
      word: meaning.word,
      lang,
      options: choices.map(({ word, english, chinese }) => ({
        word,
        definition: choose(english, chinese),
        correct: word === meaning.word,
      })),
    }))
  })
}
