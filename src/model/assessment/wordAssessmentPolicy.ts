import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'

/** So long a word that was known needs no other test, unless it was learned again meanwhile. */
const coolingMs = 30 * 24 * 60 * 60 * 1000
export const batchSize = 20

export const isMastered = (learningStatus: string): boolean =>
  learningStatus === 'done' || learningStatus === 'familiar'

/** What is being typed, as far as it counts for a test. */
interface Evidence {
  readonly errorCount: number
  readonly hintUsed: boolean
}

/** One wrong letter or one hint, at any time, fails a word. The backend judges alike. */
export const resultFor = (evidence: Evidence, before: Evidence): 'passed' | 'failed' =>
  [evidence, before].some(({ errorCount, hintUsed }) => errorCount > 0 || hintUsed) ? 'failed' : 'passed'

/** A word with its status since some moment: after a change, an earlier test no longer counts. */
const epochOf = (word: string, learningStatus: string, since: string) =>
  `${Date.parse(since)} ${learningStatus} ${word}`

interface Candidate {
  readonly word: string
  readonly status: UserWordLearningStatus
  /** When it was last known, or nothing. */
  readonly passedAt: number | undefined
}

function getCandidates(
  words: readonly string[],
  items: readonly WordAssessmentItem[],
  statuses: readonly UserWordLearningStatus[],
  now: number,
): Candidate[] {
  const passes = new Map<string, number>()
  for (const { word, result, originalLearningStatus, originalStatusUpdatedAt, assessedAt } of items) {
    if (result !== 'passed' || !originalStatusUpdatedAt || !assessedAt) continue
    const epoch = epochOf(word, originalLearningStatus, originalStatusUpdatedAt)
    passes.set(epoch, Math.max(passes.get(epoch) ?? 0, Date.parse(assessedAt)))
  }
  const byWord = new Map(statuses.map((status) => [status.word, status]))
  return [...new Set(words.map((word) => word.trim()))].flatMap((word) => {
    const status = byWord.get(word)
    if (!status || !isMastered(status.learningStatus)) return []
    const passedAt = passes.get(epochOf(word, status.learningStatus, status.updatedAt))
    return passedAt === undefined || now >= passedAt + coolingMs ? [{ word, status, passedAt }] : []
  })
}

/** The mastered words that may be tested now, in their order. */
export const unverifiedMasteredWords = (...known: Parameters<typeof getCandidates>): readonly string[] =>
  getCandidates(...known).map(({ word }) => word)

/** The words of the next test: those never tested first, then those tested longest ago. */
export function newAssessmentBatch(...known: Parameters<typeof getCandidates>): readonly UserWordLearningStatus[] {
  const rank = ({ status }: Candidate) => (status.learningStatus === 'familiar' ? 0 : 1)
  return getCandidates(...known)
    .sort(
      (one, other) =>
        (one.passedAt ?? 0) - (other.passedAt ?? 0) ||
        rank(one) - rank(other) ||
        Date.parse(one.status.updatedAt) - Date.parse(other.status.updatedAt),
    )
    .slice(0, batchSize)
    .map(({ status }) => status)
}
