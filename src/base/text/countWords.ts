/** Characters that count one each. */
const single = [
  '\\u0021-\\u0040\\u005b-\\u0060\\u007b-\\u007e', // digits and marks of a plain keyboard
  '\\uff00-\\uff20\\uff3b-\\uff40\\uff5b-\\uff65', // the same in full width
  '\\u2000-\\u206f\\ufe50-\\ufe6f', // other punctuation
  '\\u3000-\\u318f\\u3400-\\u4dbf\\u4e00-\\u9fff\\uac00-\\ud7af\\uf900-\\ufaff\\u{20000}-\\u{2ebef}', // East Asian writing
].join('')

/** Combining marks and joiners belong to the character before them. */
const counted = new RegExp(`([a-zA-Z]+)('[a-zA-Z]+)?|(?!\\p{M}|\\p{Join_Control})[${single}]`, 'gu')

/** Where in the text each thing that counts begins. */
function* countedPlaces(text: string) {
  for (const match of text.matchAll(counted)) {
    yield match.index
    // The apostrophe within a word counts as a punctuation mark besides.
    if (match[1] && match[2]) yield match.index + match[1].length
  }
}

/** The app's one way to count words: English words, and each East Asian character, digit and punctuation mark. */
export function countWords(text: string): number {
  let count = 0
  for (const _ of countedPlaces(text)) count++
  return count
}

/** The longest beginning of the text that has no more than so many words. */
export function cutToWords(text: string, limit: number): string {
  let count = 0
  for (const place of countedPlaces(text)) if (++count > limit) return text.slice(0, place)
  return text
}
