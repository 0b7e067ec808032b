import { normalizeENPunctuation } from './normalizeENPunctuation'

export const isEnglishWord = (text: string) => /[a-zA-Z]/.test(text)

/** Leaves letters, digits, apostrophes and hyphens. */
export const extractEnglishWord = (text: string) => text.replace(/[^a-zA-Z0-9'-]/g, '')

/**
 * Takes off what stands around a word but belongs to the text: "“Don’t,”" becomes "Don't". "a.m." keeps its full stop, and
 * "look forward to (doing sth.)" its bracket.
 */
export function stripPunctuation(text: string): string {
  if (/^[a-zA-Z]+$/.test(text)) return text // nearly all words of a book, which may have thousands
  const plain = normalizeENPunctuation(text)
  const word = plain.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}.]+$/gu, '')
  if (/^(\p{L}\.){2,}$/u.test(word)) return word
  const bare = word.replace(/[^\p{L}\p{N}]+$/u, '')
  return /[()]/.test(bare) ? withWholeBrackets(bare, plain) : bare
}

/** Leaves out letters of other scripts: many texts have translations beside the words. */
export const removeForeignLetters = (text: string) => text.replace(/(?!\p{Script=Latin})\p{L}/gu, '')

/** Adds to a part of a text the brackets whose partners it has. */
function withWholeBrackets(part: string, text: string): string {
  const start = text.indexOf(part)
  const opening = /^[^(]*\)/.test(part) && /\([^(]*$/.exec(text.slice(0, start))?.[0]
  const closing = /\([^)]*$/.test(part) && /^[^)]*\)/.exec(text.slice(start + part.length))?.[0]
  return `${opening || ''}${part}${closing || ''}`
}

/** The form in which a word of a text is compared with a stored one. */
export const normalizeWordForMatch = (text: string) => stripPunctuation(text).toLowerCase()
