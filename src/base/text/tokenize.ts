export type TokenType = 'word' | 'number' | 'space' | 'other'

/** A piece of a text, with its place in it. */
export class Token {
  constructor(
    readonly start: number,
    readonly end: number,
    readonly word: string,
    readonly type: TokenType,
  ) {}

  /** For the log. */
  toString() {
    return `{word: ${this.word}, type: TokenType.${this.type}}`
  }
}

/** An apostrophe belongs to a word when a letter follows it: "don't" and "'tis" are one word each. */
const wordOrNumber = /([0-9]+)|(?:\p{L}|'\p{L})+/gu

function* split(text: string): Generator<Token> {
  let position = 0
  function* characters(end: number) {
    for (; position < end; position++) {
      const character = text.charAt(position)
      yield new Token(position, position + 1, character, character === ' ' ? 'space' : 'other')
    }
  }
  for (const match of text.matchAll(wordOrNumber)) {
    yield* characters(match.index)
    position += match[0].length
    yield new Token(match.index, position, match[0], match[1] === undefined ? 'word' : 'number')
  }
  yield* characters(text.length)
}

const remembered = new Map<string, readonly Token[]>()

/**
 * Cuts a text into words, numbers and the single characters between them. Together they are the whole text. Views ask
 * again at every drawing, so the latest texts are remembered.
 */
export function tokenize(text: string): readonly Token[] {
  let tokens = remembered.get(text)
  if (!tokens) {
    tokens = [...split(text)]
    if (remembered.size >= 200) remembered.clear()
    remembered.set(text, tokens)
  }
  return tokens
}
