/*
 * Draws the study page of one article and joins what the learner does there to its lesson. A tap
 * or a button goes to `ArticleLesson`, which moves the shared player; the sentence that is reached
 * comes back through `place`, and the follower keeps the text with it. `transcript` supplies the
 * sentences, and until they are ready the page shows a header with plain text or a status instead.
 * Lesson, place, follower and scrubbing are made once for the life of the page, so that hooks and
 * rows share the same ones.
 */
import { useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useAfterDrawing, useLatest, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { ArticleTips } from '#/model/articleplayer/ArticleTips'
import type { Article } from '#/model/articles/Article'
import { ArticleMedia } from '#/model/articles/ArticleMedia'
import { Scrubbing } from '#/ui/gesture'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { usePlaybackFailure } from '#/views/articles/usePlaybackFailure'
import { ArticleActions } from './ArticleActions'
import type { TouchedPlace } from './ArticleGestures'
import { ArticleHeaderView } from './ArticleHeaderView'
import { ArticleLesson, startOf } from './ArticleLesson'
import styles from './ArticleStudy.module.css'
import { followSentences } from './followSentences'
import { HeardPlace } from './HeardPlace'
import type { LearningArticlePageProps } from './LearningArticlePage'
import { PlayerBottomRow } from './PlayerBottomRow'
import { PresentedArea } from './presentation/PresentedArea'
import { SeekTimeCard } from './SeekTimeCard'
import { SentenceListView } from './SentenceListView'
import { SilenceHint } from './SilenceHint'
import { SyncToCurrentButton } from './SyncToCurrentButton'
import { TextFollower } from './TextFollower'
import { useArticleGestures } from './useArticleGestures'
import { useEcho } from './useEcho'
import { useIntensiveListening } from './useIntensiveListening'
import { useMeasures } from './useMeasures'
import { usePresentation } from './usePresentation'
import { useSentenceActions } from './useSentenceActions'
import { useSwipeTip } from './useSwipeTip'
import { useTranscript } from './useTranscript'
import { useVoice } from './useVoice'
import { VideoPlayerArea } from './VideoPlayerArea'
import { WatchedFilm } from './WatchedFilm'

type ArticleStudyProps = Omit<LearningArticlePageProps, 'id'> & { article: Article }

/** What the learner sees of an article. What is played is up to `useVoice`, what is counted to `useMeasures`. */
export function ArticleStudy({ article, ...from }: ArticleStudyProps) {
  const sprintf = useSprintf()
  const services = useServices()
  const clock = useService(Clock)
  const player = useService(ArticlePlayer)
  const tips = useService(ArticleTips)
  const { showToast } = useService(Toasts)
  const tellFailure = usePlaybackFailure()
  // Made in `useState` so that a later `article` prop doesn't replace it: the lesson holds what
  // must outlast a redraw, such as the place to go on from after another article.
  const [lesson] = useState(() => ArticleLesson.open(services, article))
  const transcript = useTranscript(article)
  const [place] = useState(() => new HeardPlace())
  const scroller = useRef<HTMLDivElement>(null)
  // Gets the ref itself and not its element, because the list is drawn only when the transcript is
  // ready.
  const [follower] = useState(() => new TextFollower(clock, followSentences(scroller)))
  const [scrubbing] = useState(() => new Scrubbing(lesson, () => follower.show()))
  const status = useStore(transcript, (state) => state.status)
  const sentences = useStore(transcript, (state) => state.sentences)
  // The lesson isn't the store that changes here: its getter reads the player, so it is the player
  // that is subscribed to.
  const hasFilm = useStore(player, () => lesson.hasFilm)
  const isOnlyWatched = useService(ArticleMedia).isOnlyWatched(article)
  const isBarShown = useStore(follower, (state) => state.isBarShown)
  // The text comes first, while the page still slides in, and then what is done with it.
  const isDrawn = useAfterDrawing(true) ?? false

  useVoice({ lesson, transcript, place, scrubbing, onSought: () => follower.show(), ...from })
  const studied = { article, sentences, lesson, place }
  useMeasures(studied)
  useTextFollower(follower, lesson, place)
  useSwipeTip(status === 'ready')

  const actions = useSentenceActions(article, sentences, lesson)
  const practised = { ...studied, onReturn: follower.syncToCurrentSentence }
  const listenIntensively = useIntensiveListening(practised)
  const echo = useEcho(practised)
  const { config, isRecording, showSettings } = usePresentation(lesson, follower)
  const [favoriteCounts, setFavoriteCounts] = useState<Readonly<Record<number, number>>>({})
  // `play` answers false when the article can't be heard, and only then is the failure told.
  const toggle = async () => {
    if (lesson.isGoingOn) lesson.pause()
    else if (!(await lesson.play())) await tellFailure()
  }
  // A place without a part, or with one that the sentence lacks, falls back to the beginning of
  // the sentence, as index -1 finds nothing. The seek comes first: if another article is in the
  // player, the lesson notes the place and opens its own there, and `play` then starts from it.
  // `toggle` is left out while the article is heard, because it would pause it.
  const playFrom = ({ index, partIndex }: TouchedPlace) => {
    const sentence = sentences[index]
    if (!sentence) return
    lesson.seek(startOf(sentence.parts?.[partIndex ?? -1] ?? sentence))
    if (!lesson.isGoingOn) void toggle()
  }
  // A count and no flag, so that a second wish for the same sentence is a change too: `{ 4: 1 }`
  // becomes `{ 4: 2 }`. It is built from the counts of the moment, since `rowHandlers` keeps the
  // very first `wantFavorite` for good.
  const wantFavorite = (index: number) =>
    setFavoriteCounts((counts) => ({ ...counts, [index]: (counts[index] ?? 0) + 1 }))
  const latest = useLatest({ playFrom, actions })
  const [isAnalysisWanted, setAnalysisWanted] = useState(false)
  // The wish waits in the state until the transcript has left `loading`; the effect then runs by
  // itself. It is cleared before it is granted, so the next run stops at the first line and one
  // tap gives one analysis, of the sentence that `place` has at that time.
  useEffect(() => {
    if (!isAnalysisWanted || status === 'loading') return // a tap may come before the text
    setAnalysisWanted(false)
    if (status === 'ready') void latest.current.actions.analyse(place.state.index)
    else showToast(sprintf('No Data'))
  }, [isAnalysisWanted, status, latest, place, showToast, sprintf])
  // The same for good, so that the text draws again only for reasons of its own.
  const [rowHandlers] = useState({
    // These functions are made at the first draw; through `latest` they still reach the sentences
    // and actions of the current one.
    isCollected: (index: number) => latest.current.actions.isCollected(index),
    onTap: (place: TouchedPlace) => latest.current.playFrom(place),
    onFavoriteTap: wantFavorite,
    onFavoriteChange: (index: number) => void latest.current.actions.toggle(index),
  })
  // Unlike the row handlers, these are made at each draw, so they may use `playFrom` and `actions`
  // directly.
  const gestures = useArticleGestures({
    scrubbing,
    onTap: playFrom,
    onDoubleTap({ index }) {
      tips.change({ isDoubleTapSentenceDone: true })
      wantFavorite(index)
    },
    onLongPress: (place) => void actions.explain(place),
    onScroll: () => follower.leave(),
  })

  return (
    <BasePage hasAppBar={false} backgroundColor="var(--surface)">
      <div className={styles.study} {...gestures}>
        {!config.hideAppBar && (
          <div className={styles.bar} data-shown={isBarShown || undefined} inert={!isBarShown}>
            <BackIconPanel />
            <div className={styles.actions}>
              {isDrawn && <ArticleActions {...{ article, sentences, lesson }} onRecordingSettings={showSettings} />}
            </div>
          </div>
        )}
        <PresentedArea hasFilm={hasFilm || isOnlyWatched} isRecording={isRecording} onSettings={showSettings}>
          {hasFilm && <VideoPlayerArea cover={article.coverImage} lesson={lesson} onToggle={() => void toggle()} />}
          {isOnlyWatched && <WatchedFilm article={article} lesson={lesson} />}
          <div className={styles.text}>
            {status === 'ready' ? (
              <SentenceListView
                ref={scroller}
                article={article}
                sentences={sentences}
                place={place}
                follower={follower}
                selected={actions.selected}
                favoriteCounts={favoriteCounts}
                isHeardShown={!config.hideSentenceHighlight}
                isPlain={!isDrawn}
                {...rowHandlers}
              />
            ) : (
              <div className={styles.plain}>
                <ArticleHeaderView article={article} />
                {status === 'failed' && article.content ? (
                  <p className={styles.content} dir="auto">
                    {article.content}
                  </p>
                ) : (
                  <StatusView
                    status={status}
                    failure={sprintf('No Data')}
                    onRetry={() => void transcript.retry(article)}
                  >
                    {null}
                  </StatusView>
                )}
              </div>
            )}
            <SyncToCurrentButton follower={follower} />
          </div>
          {status === 'ready' && <SilenceHint />}
          {isDrawn && !config.hidePlayerControl && (
            <PlayerBottomRow
              lesson={lesson}
              scrubbing={scrubbing}
              onToggle={() => void toggle()}
              onAnalyse={() => setAnalysisWanted(true)}
              onIntensive={() => void listenIntensively()}
              onEcho={() => void echo()}
              onSettingsClosed={follower.syncToCurrentSentence}
            />
          )}
        </PresentedArea>
        {isDrawn && <SeekTimeCard scrubbing={scrubbing} lesson={lesson} />}
      </div>
    </BasePage>
  )
}

function useTextFollower(follower: TextFollower, lesson: ArticleLesson, place: HeardPlace) {
  const player = useService(ArticlePlayer)
  const isFinished = useStore(lesson, (state) => state.isFinished)
  // The text goes back to its top when the article has ended. The mode is read but isn't a
  // dependency: when a recording ends and the mode turns normal, this doesn't run again, and the
  // end stays in sight.
  useEffect(
    () => void (isFinished && lesson.state.mode !== 'recording' && follower.show(0)),
    [follower, lesson, isFinished],
  )
  // Called once by hand, as the article may be heard already before the player tells its next
  // change.
  useEffect(() => {
    const follow = () => follower.setPlaying(lesson.isGoingOn)
    follow()
    return player.subscribe(follow)
  }, [follower, player, lesson])
  useEffect(() => place.subscribe(() => follower.reach(place.state.index)), [follower, place])
  // Declared last, so that on leaving the page the two subscriptions above are gone before the
  // follower is closed.
  useEffect(() => () => follower.close(), [follower])
}
