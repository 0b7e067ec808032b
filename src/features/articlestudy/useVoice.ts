import { useEffect } from 'react'
import { Clock } from '#/base/Clock'
import { afterDrawing, useLatest, useService, useStore } from '#/base/react'
import type { Off } from '#/base/Store'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import type { OpenedAlbum } from '#/model/articleplayer/PlayQueue'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { ScreenAwake } from '#/platform/ScreenAwake'
import type { Scrubbing } from '#/ui/gesture'
import { useIsSeen } from '#/views/studytime/useIsSeen'
import { type ArticleLesson, startOf } from './ArticleLesson'
import type { HeardPlace } from './HeardPlace'
import type { Transcript } from './Transcript'

interface Voice {
  readonly lesson: ArticleLesson
  readonly transcript: Transcript
  readonly place: HeardPlace
  readonly scrubbing: Scrubbing
  readonly album?: OpenedAlbum
  /** Where it begins, when it isn't where it was left. */
  readonly sentenceIndex?: number
  readonly isAtRest?: boolean
  /** The learner has gone to another place from the lock screen or the headset. */
  readonly onSought: () => void
}

/** Plays the article, and follows the voice through its text. */
export function useVoice({ lesson, transcript, place, scrubbing, album, sentenceIndex, isAtRest, onSought }: Voice) {
  const player = useService(ArticlePlayer)
  const settings = useService(LearningPlayerSettingsProvider)
  const screen = useService(ScreenAwake)
  const isSeen = useIsSeen()
  const status = useStore(transcript, (state) => state.status)
  const sentences = useStore(transcript, (state) => state.sentences)
  const version = useStore(transcript, (state) => state.article)
  const isRepeating = useStore(settings, (state) => state.isRepeatPlay)
  const canBegin = sentenceIndex === undefined || status !== 'loading'

  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins once
  useEffect(() => {
    if (!canBegin) return
    const first = sentences[sentenceIndex ?? -1]
    const options = first ? { positionMs: startOf(first), isPlaying: true } : isAtRest ? { isPlaying: false } : {}
    return afterDrawing(() => lesson.enter({ album, ...options }))
  }, [lesson, canBegin])
  useEffect(() => void (version && lesson.renew(version)), [lesson, version])
  useEffect(() => void lesson.setSeen(isSeen), [lesson, isSeen])
  useEffect(() => (isRepeating ? screen.hold() : undefined), [screen, isRepeating])

  useEffect(() => {
    let frame = 0
    const follow = () => {
      cancelAnimationFrame(frame)
      if (sentences.length > 0 && lesson.isCurrent && !scrubbing.state.by) place.follow(sentences, lesson.positionMs)
      if (isSeen && lesson.isGoingOn) frame = requestAnimationFrame(follow)
    }
    follow()
    const leave = player.subscribe(follow) // also behind a dark screen, where there are no frames
    return () => {
      cancelAnimationFrame(frame)
      leave()
    }
  }, [player, lesson, place, scrubbing, sentences, isSeen])

  useMediaKeys({ lesson, place, sentences, cover: album?.coverImage, onSought })
}

interface MediaKeys extends Pick<Voice, 'onSought'> {
  readonly lesson: ArticleLesson
  readonly place: HeardPlace
  readonly sentences: readonly ArticleSentence[]
  readonly cover: string | null | undefined
}

/** Telling the phone takes its time, and the text that begins to move comes first. */
const displayPauseMs = 100

/** The lock screen shows the sentence that is heard, and its keys go from one to the next. */
function useMediaKeys({ lesson, place, sentences, cover, onSought }: MediaKeys) {
  const { handler } = useService(ArticlePlayer)
  const clock = useService(Clock)
  const latest = useLatest(onSought)
  useEffect(() => {
    const step = (way: number) => {
      const next = sentences[place.state.index + way]
      if (!next) return
      lesson.seek(startOf(next))
      latest.current()
    }
    const giveBack = handler.lend({
      skipToNext: () => step(1),
      skipToPrevious: () => step(-1),
      onSeek: () => latest.current(),
    })
    if (cover) handler.setCurrentArticleArtwork(cover)
    const show = () => {
      const { sentence, translation } = sentences[place.state.index] ?? {}
      if (lesson.isCurrent && sentence) handler.setCurrentMediaItem({ title: sentence, artist: translation })
    }
    show()
    let index = -1
    let callOff: Off = () => {}
    const unfollow = place.subscribe(() => {
      if (place.state.index === index) return
      index = place.state.index
      callOff()
      callOff = clock.after(displayPauseMs, show)
    })
    return () => {
      unfollow()
      callOff()
      giveBack()
    }
  }, [handler, clock, lesson, place, sentences, cover, latest])
}
