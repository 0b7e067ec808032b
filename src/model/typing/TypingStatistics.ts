const two = (value: number) => String(value).padStart(2, '0')

/** What a run has come to at one moment. */
export class TypingStatistics {
  constructor(
    /** In milliseconds since 1970. */
    readonly sessionStartTime: number,
    readonly practiceTimeInSeconds = 0,
    readonly totalKeyPresses = 0,
    readonly correctCharacters = 0,
  ) {}

  /** Words per minute, a word being five letters. */
  get wpm(): number {
    const minutes = this.practiceTimeInSeconds / 60
    return minutes > 0 ? this.correctCharacters / 5 / minutes : 0
  }

  /** In per cent. */
  get accuracy(): number {
    return this.totalKeyPresses > 0 ? (this.correctCharacters / this.totalKeyPresses) * 100 : 0
  }

  /** Minutes and seconds, also for more than an hour: "125:09". */
  get formattedPracticeTime(): string {
    return `${two(Math.floor(this.practiceTimeInSeconds / 60))}:${two(this.practiceTimeInSeconds % 60)}`
  }
}
