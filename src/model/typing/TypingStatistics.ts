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
    const { correctCharacters, practiceTimeInSeconds: seconds } = this
    return seconds > 0 ? (correctCharacters * (60 / 5)) / seconds : 0 // divided last: a whole number stays one
  }

  /** In per cent. */
  get accuracy(): number {
    return this.totalKeyPresses > 0 ? (this.correctCharacters * 100) / this.totalKeyPresses : 0
  }

  /** Minutes and seconds, also for more than an hour: "125:09". */
  get formattedPracticeTime(): string {
    return `${two(Math.floor(this.practiceTimeInSeconds / 60))}:${two(this.practiceTimeInSeconds % 60)}`
  }
}
