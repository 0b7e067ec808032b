const encode = (value: string) =>
  encodeURIComponent(value).replace(/[()]/g, (letter) => `%${letter.charCodeAt(0).toString(16)}`)

const link = (label: string, address: string, values: Readonly<Record<string, string>>) => {
  const query = Object.entries(values).map(([name, value]) => `${name}=${encode(value)}`)
  return `[${label.replace(/[[\]\n]/g, '')}](${address}?${query.join('&')})`
}

/** A sentence that the learner can hear and keep. */
export const sentenceCard = (text: string, translation?: string) =>
  link(text, 'sentence://tap', { text, ...(translation && { translation }) })

/** A word that the learner can look up. */
export const wordChip = (word: string) => link(word, 'dict.word://', { word })

/** An expression: those that the dictionary has can be looked up, too. */
export const expressionChip = (english: string, isInDictionary: boolean) =>
  isInDictionary ? wordChip(english) : `**${english}**`

/** A reply as a model would have written it: see `withLinks`. */
export const withoutLinks = (text: string) =>
  text.replace(/\[([^\]]+)\]\((sentence|dict\.word):[^)]*\)/g, (_, label, kind) =>
    kind === 'sentence' ? `> ${label}` : `**${label}**`,
  )

const quote = /^> *(.+?)(?: *\| *(.+?))? *(?=\n|$)/
const boldWord = /^\*\*([A-Za-z][A-Za-z' -]{0,30})\*\*/
/** What may still become one of them. */
const unfinished = /^(?:>.*|\*(?:\*[A-Za-z' -]{0,31}\*?)?)$/

/**
 * Models write quotes and bold words well, but not our links. This turns `> I am fine | 我很好` into a sentence card and
 * `**fine**` into a word chip, and holds a piece back until what is in it is whole.
 */
export async function* withLinks(pieces: AsyncIterable<string>): AsyncGenerator<string> {
  let held = ''
  let isLineStart = true
  const take = (isEnd: boolean): string => {
    let ready = ''
    while (held && (isEnd || !unfinished.test(held) || (held.startsWith('>') && !isLineStart))) {
      const [part, sentence, translation] = (isLineStart && quote.exec(held)) || []
      const [bold, word] = boldWord.exec(held) ?? []
      const [plain = held] = /^(?:[*>]+|[^*\n]+|\n)/.exec(held) ?? []
      ready += sentence ? sentenceCard(sentence, translation) : word ? wordChip(word) : plain
      held = held.slice((part ?? bold ?? plain).length)
      isLineStart = ready.endsWith('\n')
    }
    return ready
  }
  for await (const piece of pieces) {
    held += piece
    const ready = take(false)
    if (ready) yield ready
  }
  if (held) yield take(true)
}
