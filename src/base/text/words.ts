import { normalizeENPunctuation } from './normalizeENPunctuation'

export const isEnglishWord = (text: string) => /[a-zA-Z]/.test(text)

/** Leaves letters, digits, apostrophes and hyphens. */
export const extractEnglishWord = (text: string) => text.replace(/[^a-zA-Z0-9'-]/g, '')

/** Takes off what stands around a word but belongs to the text: "“Don’t,”" becomes "Don't". "a.m." keeps its full stop. */
export function stripPunctuation(text: string): string {
  if (/^[a-zA-Z]+$/.test(text)) return text // nearly all words of a book, which may have thousands
  const word = normalizeENPunctuation(text).replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}.]+$/gu, '')
  return /^(\p{L}\.){2,}$/u.test(word) ? word : word.replace(/[^\p{L}\p{N}]+$/u, '')
}

/** The form in which a word of a text is compared with a stored one. */
export const normalizeWordForMatch = (text: string) => stripPunctuation(text).toLowerCase()
