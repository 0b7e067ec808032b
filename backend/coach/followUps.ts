import { readWords, type Word } from '../language/tagger'

export interface FollowUp {
  readonly question: string
  /** What a learner may answer who doesn't know what to say. */
  readonly example: string
  /** The words that belong into the question, if it fits what the learner has said. */
  readonly find: (words: readonly Word[]) => string | undefined
}

/** The words from there on, as long as they are of these kinds. */
function take(words: readonly Word[], start: number, kinds: RegExp, isEnough = false): string | undefined {
  const end = words.findIndex(({ kind }, at) => at >= start && !kinds.test(kind))
  const taken = words.slice(start, end < 0 ? words.length : end)
  const isWhole = isEnough || taken.length > 0
  return start > 0 && isWhole && taken.length < 5 ? taken.map(({ text }) => text).join(' ') || undefined : undefined
}

/** Where these words end in the sentence. */
function after(words: readonly Word[], pattern: RegExp): number {
  const at = words.findIndex((_, index) =>
    pattern.test(
      words
        .slice(index, index + 4)
        .map(({ normal }) => normal)
        .join(' '),
    ),
  )
  if (at < 0) return -1
  const text = words
    .slice(at, at + 4)
    .map(({ normal }) => normal)
    .join(' ')
  return at + (pattern.exec(text)?.[0].trim().split(' ').length ?? 0)
}

const jobs =
  /^(?:student|teacher|nurse|doctor|engineer|driver|cook|chef|waiter|waitress|lawyer|farmer|designer|programmer|accountant|manager|scientist|journalist|dentist|translator|musician|writer|painter|photographer|policeman|firefighter|secretary|librarian|pilot|shop assistant)$/

/** Questions about what the learner has just said, in the learner's own words. */
export const followUps: readonly FollowUp[] = [
  {
    question: 'What do you like most about …?',
    example: 'I like it because it helps me relax.',
    find(words) {
      const start = after(words, /^i (?:really )?(?:like|love|enjoy) /)
      const first = words[start]
      const isThing = first && (/^(?:NOUN|ADJ)$/.test(first.kind) || /ing$/.test(first.normal))
      return isThing ? take(words, start, /^(?:NOUN|ADJ|VERB|PROPN)$/) : undefined
    },
  },
  {
    question: 'What is … like at this time of the year?',
    example: 'It is usually warm and sunny.',
    find: (words) => take(words, after(words, /^(?:go|went|travelled|traveled|been) to /), /^PROPN$/),
  },
  {
    question: 'What would you show a visitor in …?',
    example: 'I would show them the old town.',
    find: (words) => take(words, after(words, /^(?:live|lived) in /), /^PROPN$/),
  },
  {
    question: 'What does a … do all day?',
    example: 'Most of the day they talk to people.',
    find(words) {
      const job = words[after(words, /^i (?:am|'m) an? /)]?.normal ?? ''
      return jobs.test(job) ? job : undefined
    },
  },
  {
    question: 'What makes you want to …?',
    example: 'I want to try something new.',
    find(words) {
      const start = after(words, /^i want to /)
      return words[start]?.kind === 'VERB' ? take(words, start, /^(?:VERB|DET|ADJ|NOUN|PROPN)$/) : undefined
    },
  },
]

/** The first one that fits, and wasn't asked yet. */
export function findFollowUp(text: string, asked: readonly string[]) {
  const words = readWords(text.replace(/\bmy\b/g, 'your'))
  for (const { question, example, find } of followUps) {
    const found = asked.includes(question) ? undefined : find(words)
    if (found)
      return {
        question: question.replace('…', found).replace(/\ba (?=[aeio]|u(?!ni|s))/, 'an '),
        example,
        kind: question,
      }
  }
  return undefined
}
