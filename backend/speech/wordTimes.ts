import { fliteWithPhones, type Phone } from './flite'

/** Seconds. */
export interface Span {
  readonly start: number
  readonly end: number
}

const isSound = ({ name }: Phone) => name !== 'pau'
const isVowel = (name: string) => /^[aeiou]/.test(name)

/** How far two sounds are apart; leaving one out costs 1. */
const distance = (one: string, other: string) => (one === other ? 0 : isVowel(one) === isVowel(other) ? 0.6 : 1.6)

/** The voice that takes the least time. */
const namePhones = (text: string) => fliteWithPhones('-voice', 'kal16', '-t', text).phones

/** The sounds of each word, said by itself: with a comma after it, it ends in a pause. */
function soundsOf(words: readonly string[]): { name: string; word: number }[] {
  const bare = words.map((word) => word.replace(/^[^a-z0-9$]+|[^a-z0-9%']+$/gi, ''))
  const phones = namePhones(`${bare.join(', ')}.`)
  const sounds: { name: string; word: number }[] = []
  let word = -1
  for (const [index, phone] of phones.entries()) {
    if (!isSound(phone)) continue
    const previous = phones[index - 1]
    if (!previous || !isSound(previous)) word++
    sounds.push({ name: phone.name, word })
  }
  if (word === words.length - 1) return sounds
  // Some have pauses of their own: "7:30 p.m."
  return bare.flatMap((text, word) =>
    namePhones(text)
      .filter(isSound)
      .map(({ name }) => ({ name, word })),
  )
}

/**
 * When each word of a spoken text is heard. The program tells only when it makes which sound, so these are laid beside the
 * sounds that the words have by themselves, as closely as they fit.
 */
export function findWordTimes(phones: readonly Phone[], words: readonly string[]): Span[] {
  const heard = phones.filter(isSound)
  const known = soundsOf(words)
  const width = known.length + 1
  const costs = new Float64Array((heard.length + 1) * width)
  const cost = (row: number, column: number) => costs[row * width + column] ?? 0
  const match = (row: number, column: number) =>
    cost(row - 1, column - 1) + distance(heard[row - 1]?.name ?? '', known[column - 1]?.name ?? '')
  for (let row = 0; row <= heard.length; row++)
    for (let column = 0; column < width; column++)
      costs[row * width + column] =
        row === 0 || column === 0
          ? row + column
          : Math.min(cost(row - 1, column) + 1, cost(row, column - 1) + 1, match(row, column))

  const spans: (Span | undefined)[] = words.map(() => undefined)
  let column = known.length
  for (let row = heard.length; row > 0; ) {
    if (column > 0 && cost(row, column) === cost(row, column - 1) + 1 && cost(row, column) !== match(row, column)) {
      column--
      continue
    }
    const isMatch = column > 0 && cost(row, column) === match(row, column)
    const word = known[Math.max(0, column - 1)]?.word ?? 0
    const { start = 0, end = 0 } = heard[row - 1] ?? {}
    spans[word] = { start, end: spans[word]?.end ?? end }
    row--
    if (isMatch) column--
  }
  let end = 0
  return spans.map((span) => {
    end = span?.end ?? end
    return span ?? { start: end, end } // nothing was heard of it
  })
}
