import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import type { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { isUnderway } from '#/platform/MediaAdapter'
import type { SentenceSegment } from './articleSegments'

type Player = Pick<
  ArticlePlayer,
  | 'state'
  | 'article'
  | 'positionMs'
  | 'speed'
  | 'subscribe'
  | 'seek'
  | 'play'
  | 'pause'
  | 'setSpeed'
  | 'switchPlaybackContext'
  | 'retainSegmentedPlaybackControl'
>

type Outcome = 'STOPPED' | 'COMPLETED' | 'ERROR'

/** The next sentence often begins at once, and a player may be told to pause a little late, behind a dark screen above all. */
const marginMs = 20

/** Says sentences with the recording of their article: it borrows the player, which has the article already. */
export class ArticleVoice {
  state: { readonly status: Outcome | 'PLAYING' } = { status: 'STOPPED' }
  /** Ends the piece that is heard. */
  #end = (_: Outcome) => {}

  constructor(
    private readonly player: Player,
    private readonly clock: Pick<Clock, 'after'>,
    private readonly articleId: string,
  ) {}

  /** Holds the player until the answer is called, which leaves it as it was, and at rest. */
  borrow(): Off {
    const { player } = this
    const { speed } = player
    const { context, mode } = player.state
    const isFilm = mode === 'video' && Boolean(player.article?.audioUrl?.trim())
    const release = player.retainSegmentedPlaybackControl()
    player.pause()
    if (isFilm) void player.switchPlaybackContext('miniPlayer') // there it is only heard
    return () => {
      this.stop()
      release()
      player.setSpeed(speed)
      const isUntouched = this.#isThere && player.state.context === 'miniPlayer'
      if (isFilm && isUntouched) void player.switchPlaybackContext(context)
    }
  }

  /** Says the piece that is the source's `extra`. Ends with it, or when it is stopped. */
  async read({ extra, rateMultiplier = 1 }: VoiceSource): Promise<void> {
    const { startMs, endMs } = extra as SentenceSegment
    const { player } = this
    this.stop()
    this.state = { status: 'STOPPED' } // the piece before may have been heard to its end
    if (!this.#isThere) return
    let begin = () => {}
    const ended = new Promise<void>((resolve) => {
      begin = this.#follow(endMs - marginMs, rateMultiplier, resolve)
    })
    const end = this.#end
    player.setSpeed(rateMultiplier)
    player.seek(startMs)
    const canBeHeard = await player.play()
    if (!canBeHeard) end('ERROR')
    else if (player.state.status === 'paused')
      end('STOPPED') // the browser allows no sound yet
    else begin()
    return ended
  }

  stop() {
    this.#end('STOPPED')
  }

  /** The learner may have opened another article meanwhile, which is no business of this one. */
  get #isThere() {
    return this.player.article?.id === this.articleId
  }

  /** The answer is to be called once it plays: until then, the player may still tell of the piece before. */
  #follow(endMs: number, speed: number, onEnd: () => void): () => void {
    const { player, clock } = this
    let isAsked = false
    let hasBegun = false
    let callOff: Off = () => {}
    let isOver = false
    const end = (status: Outcome) => {
      if (isOver) return
      isOver = true
      callOff()
      unfollow()
      this.state = { status }
      if (this.#isThere) player.pause()
      onEnd()
    }
    const follow = () => {
      callOff()
      const { status } = player.state
      hasBegun ||= isAsked && isUnderway(status)
      if (isOver) return
      if (!this.#isThere) end('STOPPED')
      else if (status === 'failed') end('ERROR')
      else if (!hasBegun || status === 'loading') return
      else if (status === 'completed' || player.positionMs >= endMs) end('COMPLETED')
      else if (!isUnderway(status))
        end('STOPPED') // by a call, say
      else if (status === 'playing') callOff = clock.after((endMs - player.positionMs) / speed, follow)
    }
    const unfollow = player.subscribe(follow)
    this.state = { status: 'PLAYING' }
    this.#end = end
    return () => {
      isAsked = true
      follow()
    }
  }
}
