/*
 * Lets the learner practise an article's sentences one at a time: hear one, record it, and
 * compare. `EchoPractice` holds the state; the dialog draws from it and sends the taps back to it.
 * `useEchoPractice` makes it and borrows the article's player while the dialog is mounted: before
 * anything sounds, and until the practice is at rest. Beside that, one hook measures how loud the
 * article is, and another reads the lesson's position at each frame while the sentence is said, to
 * mark the heard word.
 */
import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { ArticleTips } from '#/model/articleplayer/ArticleTips'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { type ArticleSentence, toMs } from '#/model/articles/ArticleSentence'
import { ArticleVoice } from '#/model/sentenceplayer/ArticleVoice'
import { Device } from '#/platform/Device'
import { Files } from '#/platform/Files'
import { Microphone } from '#/platform/Microphone'
import { measureRecording } from '#/platform/measureLoudness'
import { ScreenAwake } from '#/platform/ScreenAwake'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { useLongPress } from '#/ui/gesture'
import { AssetIcon, Icon, LineIcon, signs } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { Sheets } from '#/ui/sheet'
import { TextCopier, Toasts } from '#/ui/toast'
import { usePlaybackFailure } from '#/views/articles/usePlaybackFailure'
import { useSentenceAnalysis } from '#/views/sentences/useSentenceAnalysis'
import { useStudySession } from '#/views/studytime/useStudySession'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import type { ArticleLesson } from './ArticleLesson'
import styles from './EchoDialog.module.css'
import { EchoPractice } from './EchoPractice'
import { EchoSteps } from './EchoSteps'
import { leadMs } from './HeardPlace'
import { InteractiveSentence } from './InteractiveSentence'
import { PlayerSettingsDialog } from './PlayerSettingsDialog'
import { useCollectedWords } from './useCollectedWords'

interface EchoDialogProps {
  article: Article
  sentences: readonly ArticleSentence[]
  firstIndex: number
  /** The article was being heard when the learner came. */
  isHeard: boolean
  lesson: ArticleLesson
  /**
   * Told at the start as well as after a change of sentence, so the caller knows the place from
   * the first draw on.
   */
  onIndexChange: (index: number) => void
  /** The learner has closed it while the article was heard. */
  onHeard: () => void
}

/** A speech bubble with lines in it. */
const speakerNotes = 'M4 5h16v11H8l-4 4zM8 9h.01M8 12h.01M11 9h5M11 12h5'

/** Says a sentence, hears how the learner says it, and plays both to be compared. */
export function EchoDialog({ lesson, onIndexChange, ...practised }: EchoDialogProps) {
  const { article, sentences } = practised
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const copier = useService(TextCopier)
  const tips = useService(ArticleTips)
  const showWordInfoDialog = useWordInfoDialog()
  const showAnalysis = useSentenceAnalysis()
  const settings = useStore(useService(LearningPlayerSettingsProvider), (state) => state)
  const collectedWords = useCollectedWords(sentences)
  const practice = useEchoPractice(practised)
  const { index, activity, record, steps, stepIndex } = useStore(practice, (state) => state)
  const isPractising = activity === 'practising'
  // The sentence sounds in two cases: when it is played by itself, and in the `listen` step of the
  // automatic exercise. In the others, such as recording, no word is marked. An index beyond the
  // steps counts as not listening.
  const isSaid = activity === 'listening' || steps[stepIndex]?.name === 'listen'
  const progressIndex = useProgress(lesson, sentences[index], isSaid)
  /** The word that is looked up. */
  const [selected, setSelected] = useState<number>()
  useStudySession('article_shadow', article.id, 'article')
  useEffect(() => void onIndexChange(index), [onIndexChange, index])

  const sentence = sentences[index]
  // An index without a word ends this before the practice is disturbed. Otherwise the practice is
  // put to rest first, so that it doesn't go on under the word's dialog, and the word stays marked
  // until `showWordInfoDialog` resolves.
  const lookUp = async (partIndex: number) => {
    const word = sentence?.parts?.[partIndex]?.part
    if (word === undefined) return
    practice.rest()
    tips.change({ isLongPressWordDone: true })
    setSelected(partIndex)
    await showWordInfoDialog(word)
    setSelected(undefined)
  }
  const longPress = useLongPress((target) => {
    // The press may land on something inside a word, so the nearest element with `data-part` is
    // looked for. Its value is still a string when it is tested, so the first word passes: '0' is
    // truthy, whereas the number 0 wouldn't be.
    const part = target instanceof Element && target.closest<HTMLElement>('[data-part]')?.dataset.part
    if (part) void lookUp(Number(part))
  })
  const showSettings = () => {
    practice.rest()
    void sheets.showCustomModalBottomSheet(<PlayerSettingsDialog />, { title: sprintf('Settings') })
  }
  const explain = () => {
    practice.rest()
    if (sentence) void showAnalysis({ articleId: article.id, sentence: sentence.sentence, index, sentences })
  }
  // An index outside the sentences, as with an empty list, draws nothing. This must stay below the
  // hooks, which React needs in the same order at each draw.
  if (!sentence) return null
  const isRecording = activity === 'recording'
  return (
    <div className={styles.dialog}>
      <div className={styles.card}>
        <div {...longPress}>
          <InteractiveSentence
            sentence={sentence}
            collectedWords={collectedWords}
            selectedIndex={selected}
            progressIndex={progressIndex}
          />
          {settings.showTranslation && sentence.translation && (
            <p className={styles.translation} dir="auto">
              {sentence.translation}
            </p>
          )}
        </div>
        {isPractising ? (
          <EchoSteps steps={steps} index={stepIndex} />
        ) : (
          <div className={styles.buttons} dir="ltr">
            <IconButton label={sprintf('Settings')} onClick={showSettings}>
              <AssetIcon
                name={settings.speedMultiplier === '1' ? 'ic_study_learning_set' : 'ic_study_learning_set_light'}
              />
            </IconButton>
            <IconButton label={sprintf('Copy')} onClick={() => void copier.toCopyText(sentence.sentence)}>
              <Icon name="copy" size={22} />
            </IconButton>
            <IconButton label={sprintf('Previous')} disabled={index === 0} onClick={() => practice.goTo(index - 1)}>
              <AssetIcon name="ic_glossary_player_pre_color" />
            </IconButton>
            <IconButton
              label={sprintf('Next')}
              disabled={index === sentences.length - 1}
              onClick={() => practice.goTo(index + 1)}
            >
              <AssetIcon name="ic_glossary_player_next_color" />
            </IconButton>
            <IconButton label={sprintf(activity === 'listening' ? 'Pause' : 'Play')} onClick={practice.toggleListening}>
              <AssetIcon name={`ic_glossary_player_${activity === 'listening' ? 'pause' : 'play'}_color`} />
            </IconButton>
          </div>
        )}
      </div>
      <div className={styles.bottom}>
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.captioned}`}
          aria-pressed={isPractising}
          onClick={practice.togglePractice}
        >
          <LineIcon path="M4 12a8 8 0 0 1 14-5.300M20 12a8 8 0 0 1-14 5.300M18 3v4h-4M6 21v-4h4" size={22} />
          {sprintf('Auto Echo')}
        </button>
        <button type="button" className={`${CommonStyle.pressable} ${styles.captioned}`} onClick={explain}>
          <LineIcon path={speakerNotes} size={22} />
          {sprintf('AI Explain')}
        </button>
        <span className={styles.space} />
        {record && !isPractising && (
          <button
            type="button"
            className={`${CommonStyle.pressable} ${styles.round}`}
            aria-label={sprintf(activity === 'comparing' ? 'Pause' : 'Play your recording')}
            onClick={() => void practice.toggleRecord()}
          >
            <LineIcon path={activity === 'comparing' ? signs.pause : signs.play} strokeWidth={2} />
          </button>
        )}
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.round}`}
          data-recording={isRecording || undefined}
          aria-label={sprintf(isRecording ? 'Stop recording' : 'Record your voice')}
          aria-busy={activity === 'preparing'}
          disabled={isPractising}
          onClick={() => void practice.toggleRecording()}
        >
          {activity === 'preparing' ? (
            <Spinner size={24} />
          ) : isRecording ? (
            <LineIcon path={signs.stop} strokeWidth={2} />
          ) : (
            <Icon name="record" />
          )}
        </button>
      </div>
    </div>
  )
}

/** The exercise, for as long as the dialog is there. It borrows the article's player. */
function useEchoPractice({
  article,
  sentences,
  firstIndex,
  isHeard,
  onHeard,
}: Omit<EchoDialogProps, 'lesson' | 'onIndexChange'>) {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const clock = useService(Clock)
  const device = useService(Device)
  const screen = useService(ScreenAwake)
  const microphone = useService(Microphone)
  const settings = useService(LearningPlayerSettingsProvider)
  const loudness = useLoudness(article)
  // The practice and its effect outlive many draws. Through this ref and the two below they reach
  // the newest callbacks and texts without being made anew.
  const latest = useLatest(onHeard)
  const { showToast } = useService(Toasts)
  const tellUnheard = useLatest(usePlaybackFailure())
  const failures = useLatest({
    denied: sprintf('Please allow the microphone, so that you can hear your own voice.'),
    failed: sprintf('Failed to start recording'),
  })
  // One practice for the life of the dialog: made again at a draw, it would lose the sentence, the
  // step and the recording. Later `sentences` or `firstIndex` therefore don't reach it.
  const [{ voice, practice }] = useState(() => {
    const voice = new ArticleVoice(player, clock, article.id)
    const practice = new EchoPractice(sentences, firstIndex, {
      voice,
      microphone,
      settings,
      clock,
      // Asked for at the time of use, since the measuring takes a while; until then, and when it
      // fails, the answer is undefined.
      getLoudness: () => loudness.current,
      onFailure: (what) => (what === 'unheard' ? void tellUnheard.current() : showToast(failures.current[what])),
    })
    return { voice, practice }
  })
  useEffect(() => {
    // Comes first, because the line for `isHeard` below may start the sound at once and needs the
    // player to be borrowed by then.
    const giveBack = voice.borrow()
    const letGo = screen.hold()
    const unfollow = device.onState((state) => state !== 'resumed' && practice.rest()) // nobody is recorded in secret
    if (isHeard) practice.toggleListening()
    return () => {
      // Read before `rest`, which ends the listening. The order after it matters too: the practice
      // falls silent, then the screen and the player are given back, and only then does the caller
      // hear that the article was playing, so that it can use the player again.
      const wasListening = practice.state.activity === 'listening'
      unfollow()
      practice.rest()
      letGo()
      giveBack()
      if (wasListening) latest.current()
    }
  }, [voice, practice, screen, device, isHeard, latest])
  return practice
}

/** How loud the article speaks, once that is known. */
function useLoudness(article: Article) {
  const assets = useService(ArticleAssets)
  const files = useService(Files)
  // An object that is written to, not a state that is set: the result redraws nothing, whenever it
  // comes.
  const [loudness] = useState<{ current?: number }>({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of it is hardly louder
  useEffect(() => {
    const measure = async () => {
      const sound = await assets.getCachedAudioResource(article)
      if (sound) loudness.current = await measureRecording(await files.read(sound.path))
    }
    // Nobody waits for the measuring, so its failure has to be caught here; it is logged, and the
    // practice goes on without a value.
    measure().catch((exception) => logWarning('Recordings are played as they are', { exception }))
  }, [assets, files, article.id])
  return loudness
}

/** The last word that was heard of the sentence. */
function useProgress(lesson: ArticleLesson, sentence: ArticleSentence | undefined, isHeard: boolean): number {
  const [progress, setProgress] = useState(-1)
  useEffect(() => {
    if (!isHeard || !sentence) return
    let frame = 0
    const follow = () => {
      // `startOf` goes back by the same `leadMs`, so after a seek to a word that very word counts
      // as heard at once.
      const aheadMs = lesson.positionMs + leadMs
      // The last part that has begun is the one to mark. With starts at 1000, 1400 and 2000 ms and
      // `aheadMs` at 1500 that is the second, so the result is 1. Before the first start, or
      // without parts, it is -1. Setting the same number again at the next frame changes nothing
      // on the screen.
      setProgress(sentence.parts?.findLastIndex(({ start }) => toMs(start) <= aheadMs) ?? -1)
      frame = requestAnimationFrame(follow)
    }
    follow()
    // `frame` holds the latest request, so the loop really stops. Back at -1, the next sentence
    // doesn't begin with the mark of the last one.
    return () => {
      cancelAnimationFrame(frame)
      setProgress(-1)
    }
  }, [lesson, sentence, isHeard])
  return progress
}
