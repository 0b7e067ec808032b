export interface Meaning {
  /** Such as "n." or "adj.&adv."; empty for a meaning without one. */
  readonly partOfSpeech: string
  readonly meaning: string
}

const partOfSpeech = /\b([a-z]+\.(?:\s*&\s*[a-z]+\.)*)/i

const pieces = (text: string, separator: RegExp) =>
  text
    .split(separator)
    .map((piece) => piece.trim())
    .filter(Boolean)

/** Divides a definition by parts of speech. The lines of one are joined. */
export function parseDefinition(definition: string, separator: string): Meaning[] {
  // Every second piece is a part of speech. What stands before the first one has none.
  const [first = '', ...rest] = definition.replaceAll('`', '').split(partOfSpeech)
  const meanings = pieces(first, /[\n;；]/).map((meaning) => ({ partOfSpeech: '', meaning }))
  for (let index = 0; index < rest.length; index += 2)
    meanings.push({
      partOfSpeech: (rest[index] ?? '').replaceAll(/\s/g, ''),
      meaning: pieces(rest[index + 1] ?? '', /\n/)
        .join(separator)
        .replace(/[;；]+$/, ''),
    })
  return meanings
}
