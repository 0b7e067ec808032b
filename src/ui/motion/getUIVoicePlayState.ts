/** How a pronunciation button looks; "loading" while its sound is fetched. */
export type UIVoicePlayState = 'prepared' | 'loading' | 'playing'

interface PlayerReport {
  /** The player's own name for what it does: "BUFFERING", "PLAYING" ... */
  readonly state: string
  /** Whom the report is about. */
  readonly sourceKey: string | null
  /** What the player holds now, which may already be another source. */
  readonly currentSourceKey: string | null
}

/** What a report of the voice player means for the button of one source. */
export function getUIVoicePlayState(report: PlayerReport, sourceKey: string): UIVoicePlayState {
  const isCurrent = report.currentSourceKey === sourceKey
  if (report.state === 'BUFFERING') return isCurrent || report.sourceKey === sourceKey ? 'loading' : 'prepared'
  return isCurrent && (report.state === 'BUFFERED' || report.state === 'PLAYING') ? 'playing' : 'prepared'
}
