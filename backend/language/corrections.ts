import { agreement, thirdPerson } from './mistakes/agreement'
import { capitals } from './mistakes/capitals'
import { pasts, pastTime } from './mistakes/classes'
import type { Mistake } from './mistakes/Mistake'
import { nouns } from './mistakes/nouns'
import { answersInPast, tenses } from './mistakes/tenses'
import { verbForms } from './mistakes/verbForms'
import { existence, words } from './mistakes/words'

export interface Correction {
  text: string
  /** What changed. Only this may be shown as right: the rest of the sentence can hold mistakes that no rule knows. */
  changes: Change[]
}

export interface Change {
  wrong: string
  right: string
  reason: string
}

/** Where the text stands. */
export interface Surroundings {
  /** It answers a question about the past. */
  readonly isAboutPast?: boolean
  /** In a chat, nobody minds small letters. */
  readonly isChat?: boolean
}

const speaksOfPast = new RegExp(`\\b(?:was|were|did|didn't|had|${pasts}|${pastTime})\\b|\\w{2,}ed\\b`, 'i')

/** It names a time: "last weekend". */
const tellsOfPast = new RegExp(`\\b(?:${pastTime})\\b`, 'i')

/** The words that differ, with the one before them and the one after them. */
function difference(wrong: string, right: string): { wrong: string; right: string } {
  const [old, fresh] = [wrong, right].map((text) => text.replace(/[.,!?]/g, '').split(' ')) as [string[], string[]]
  let start = 0
  while (start < old.length && old[start] === fresh[start]) start++
  let end = 0
  while (end < Math.min(old.length, fresh.length) - start && old.at(-1 - end) === fresh.at(-1 - end)) end++
  const part = (words: string[]) => words.slice(Math.max(0, start - 1), words.length - Math.max(0, end - 1)).join(' ')
  return { wrong: part(old), right: part(fresh) }
}

const upper = (text: string) => text.replace(/^["“(]?[a-z]/, (letter) => letter.toUpperCase())

/** Sentence by sentence, since many mistakes show only at its start. */
function correctSentence(sentence: string, mistakes: readonly Mistake[]): Correction {
  let text = sentence
  const changes: Change[] = []
  for (const [wrong, right, reason, unless] of mistakes) {
    if (unless?.test(text)) continue
    const replaced = text.replace(wrong, right as string)
    const next = /^["“(]?[A-Z]/.test(text) ? upper(replaced) : replaced
    if (next !== text) changes.push({ ...difference(text, next), reason })
    text = next
  }
  return { text, changes }
}

/**
 * Corrects what Chinese speakers often get wrong in a sentence. A rule that isn't sure says nothing: a learner believes
 * what a coach says.
 */
export function correct(text: string, { isAboutPast = false, isChat = false }: Surroundings = {}): Correction {
  const mistakes = [
    ...verbForms,
    ...tenses,
    ...nouns,
    ...(isAboutPast ? answersInPast : []),
    ...(isAboutPast || speaksOfPast.test(text) ? [] : thirdPerson),
    ...agreement,
    ...existence(isAboutPast || tellsOfPast.test(text)),
    ...words,
    ...(isChat ? [] : capitals),
  ]
  const pieces = text.split(/(?<=[.!?]["”')]*\s+|\n)/)
  const corrections = pieces.map((piece) => {
    const sentence = piece.trimEnd()
    const { text, changes } = correctSentence(sentence, mistakes)
    return { text: text + piece.slice(sentence.length), changes }
  })
  return { text: corrections.map((one) => one.text).join(''), changes: corrections.flatMap((one) => one.changes) }
}
