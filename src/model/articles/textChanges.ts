import { diffArrays } from 'diff'

/** One place where a text was corrected. */
export interface TextChange {
  /** Where it begins in the corrected text. */
  readonly start: number
  readonly wrong: string
  readonly right: string
}

/** So few words between two changes make them one: "how is he" becomes "how he is". */
const fewestBetween = 2

const cut = (text: string) => text.match(/\s+|\S+/g) ?? []

/** What has changed from one text to the other, in whole words. */
export function findChanges(old: string, better: string): TextChange[] {
  const changes: TextChange[] = []
  let start = 0
  let between = ''
  for (const { value, added, removed } of diffArrays(cut(old), cut(better))) {
    const text = value.join('')
    const last = changes.at(-1)
    if (!added && !removed) between = text
    else {
      const isNear = last && (cut(between).length <= fewestBetween || last.start + last.right.length === start)
      const [wrong, right] = [removed ? text : '', added ? text : '']
      if (isNear) {
        const joint = last.start + last.right.length === start ? '' : between
        changes[changes.length - 1] = {
          start: last.start,
          wrong: last.wrong + joint + wrong,
          right: last.right + joint + right,
        }
      } else changes.push({ start, wrong, right })
    }
    if (!removed) start += text.length
  }
  return changes
}

/** The text with the learner's own words in this place. */
export const takeBack = (text: string, { start, wrong, right }: TextChange): string =>
  text.slice(0, start) + wrong + text.slice(start + right.length)

/** Where the changes stand after the learner has written on. Those in whose words it was are the learner's own now. */
export function followText(changes: readonly TextChange[], before: string, after: string): TextChange[] {
  if (before === after) return [...changes]
  const length = Math.min(before.length, after.length)
  let same = 0
  while (same < length && before[same] === after[same]) same++
  let sameAtEnd = 0
  while (sameAtEnd < length - same && before.at(-1 - sameAtEnd) === after.at(-1 - sameAtEnd)) sameAtEnd++
  return changes.flatMap((change) => {
    if (change.start + change.right.length <= same) return change
    const isAfter = change.start >= before.length - sameAtEnd
    return isAfter ? { ...change, start: change.start + after.length - before.length } : []
  })
}
