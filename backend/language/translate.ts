import { findSentence } from './entries'
import { findPhrase, findWord } from './knowledge'

/**
 * Chinese for a word, an expression or a sentence, if the dictionary has it. What the words of a sentence mean one by one is
 * no translation: learners keep it as one.
 */
export function translate(text: string): string | undefined {
  const bare = text.trim().replace(/[.!?]+$/, '')
  const chinese = findSentence(text) ?? findWord(bare)?.chinese ?? findPhrase(bare)?.chinese
  return chinese?.replace(/^phr\. /, '') // it stands as a sentence among others
}
