import type { StudySessionService } from './StudySessionService'

/** The study time of a player, which goes on without its page. It ends only the session that it began itself. */
export class PlayerStudyTime {
  #sessionId: string | undefined

  constructor(private readonly study: Pick<StudySessionService, 'startSession' | 'endSession' | 'currentSessionId'>) {}

  get isRunning(): boolean {
    return this.#sessionId !== undefined && this.#sessionId === this.study.currentSessionId
  }

  /** Whether somebody else counts the learner's time at the moment. */
  get isTaken(): boolean {
    return this.study.currentSessionId !== undefined && !this.isRunning
  }

  start(...what: Parameters<StudySessionService['startSession']>) {
    this.#sessionId = this.study.startSession(...what)
  }

  end() {
    if (this.isRunning) this.study.endSession()
    this.#sessionId = undefined
  }
}
