/*
 * Holds the marks a learner gives to a paper test and hands them in. Loading leads from "loading"
 * to "grading", to "submitted" for a completed test, or to "failed". Submitting queues one result
 * per item, sends them and opens the test again to see whether the backend has completed it. If
 * so, the learning statuses and the day are refreshed; if not, the queued results are withdrawn
 * and grading goes on.
 */
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { LearningDay } from '#/model/learning/LearningDay'
import { UserWordLearningRepository } from '#/model/learning/UserWordLearningRepository'
import { AssessmentEvidence } from './AssessmentEvidence'
import { WordAssessmentRepository } from './WordAssessmentRepository'

interface State {
  /** "submitted": it can only be looked at. */
  readonly status: 'loading' | 'failed' | 'grading' | 'submitting' | 'submitted'
  readonly items: readonly WordAssessmentItem[]
  /** The ids of those that were written wrong. */
  readonly wrong: ReadonlySet<string>
}

/** The results of a test on paper, which the learner enters. */
export class PaperGrading extends Store<State> {
  static open = ({ get }: Services, sessionId: string) =>
    new PaperGrading(sessionId, {
      assessments: get(WordAssessmentRepository),
      evidence: get(AssessmentEvidence),
      progress: get(UserWordLearningRepository),
      learning: get(LearningDay),
    })

  constructor(
    private readonly sessionId: string,
    private readonly app: {
      readonly assessments: Pick<WordAssessmentRepository, 'open'>
      readonly evidence: Pick<AssessmentEvidence, 'add' | 'send' | 'withdraw'>
      readonly progress: Pick<UserWordLearningRepository, 'getAllLearningStatuses'>
      readonly learning: Pick<LearningDay, 'refreshData'>
    },
  ) {
    super({ status: 'loading', items: [], wrong: new Set() })
  }

  async load(): Promise<void> {
    this.update({ status: 'loading' })
    const opened = await this.app.assessments.open(this.sessionId, 'paper')
    if (!opened.ok) return this.update({ status: 'failed' })
    const { session, items } = opened.value
    // The marks start from the results that are already known, so a submitted test shows which
    // words were wrong.
    const failed = items.filter(({ result }) => result === 'failed').map(({ id }) => id)
    this.update({ status: session.status === 'completed' ? 'submitted' : 'grading', items, wrong: new Set(failed) })
  }

  toggle({ id }: WordAssessmentItem) {
    if (this.state.status !== 'grading') return
    // Changes a copy, so the set in the earlier state stays as it was.
    const wrong = new Set(this.state.wrong)
    // delete is true when the id was in the set. So a marked word loses its mark here, and an
    // unmarked one gets it.
    if (!wrong.delete(id)) wrong.add(id)
    this.update({ wrong })
  }

  /** False when the backend doesn't have all results afterwards: they can be changed and given again. */
  async submit(): Promise<boolean> {
    const { assessments, evidence, progress, learning } = this.app
    const { status, items, wrong } = this.state
    if (status !== 'grading') return false
    // Set before the first await: a second submit returns false at the check above, and toggle
    // does nothing while the results are on their way.
    this.update({ status: 'submitting' })
    for (const item of items) {
      // A word is right with 0 errors and wrong with 1. Each is reported as completed, since on
      // paper there are no halfway states.
      const errorCount = wrong.has(item.id) ? 1 : 0
      await evidence.add(item, { completed: true, hintUsed: false, errorCount, responseTimeMs: null })
    }
    // A successful send alone isn't enough: the session is read again and must be completed. When
    // sending fails, it isn't opened at all.
    const opened = (await evidence.send()) ? await assessments.open(this.sessionId, 'paper') : undefined
    if (!opened?.ok || opened.value.session.status !== 'completed') {
      // Must happen before grading goes on. Results left in the queue would still be sent, and a
      // mark the learner has since removed would count, because waiting evidence keeps the highest
      // error count.
      await evidence.withdraw(items)
      this.update({ status: 'grading' })
      return false
    }
    await progress.getAllLearningStatuses('awaitRemote') // the day is chosen by them
    await learning.refreshData()
    this.update({ status: 'submitted' })
    return true
  }
}
