/** One of several sentences that are added together. */
export interface SplitSentence {
  readonly text: string
  readonly translation: string
  /** The learner doesn't want it after all. */
  readonly isRemoved: boolean
}

export const mostCharacters = 1000
export const mostSentences = 10

const linesOf = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/** The sentences of a text, one in each line. Those that were there before keep their translations. */
export function splitSentences(text: string, before: readonly SplitSentence[]): readonly SplitSentence[] {
  return linesOf(text).map((line) => {
    const known = before.find((sentence) => sentence.text === line && !sentence.isRemoved)
    return { text: line, translation: known?.translation ?? '', isRemoved: false }
  })
}

/** As much of a text as can be added at once, and what it had too much of. */
export function limitText(text: string): { readonly text: string; readonly excess?: 'characters' | 'sentences' } {
  const short = text.slice(0, mostCharacters)
  if (linesOf(short).length <= mostSentences) return short === text ? { text } : { text: short, excess: 'characters' }
  const lines = short.split('\n')
  let count = 0
  const end = lines.findIndex((line) => line.trim() && ++count > mostSentences)
  return { text: lines.slice(0, end).join('\n'), excess: 'sentences' }
}
