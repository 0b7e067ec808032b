/*
 * Builds the player page around one player and one session, created on the first render and kept
 * as long as the page. The player's store holds the index and the status, which the pager, the
 * cards and the bottom buttons follow, while swipes and taps go to the session. The position is
 * thus never copied into component state. The mode comes from the settings and decides which
 * actions and whether a typing field are shown. Before a sheet or picker opens, session.rest() is
 * called.
 */
import { useEffect, useState } from 'react'
import { useIsMounted, useLatest, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { isGoingOn, type ReadingStatus } from '#/model/reading/ReadingHandler'
import { SentencePlaybackSession } from '#/model/sentenceplayer/SentencePlaybackSession'
import {
  SentencePlaybackSettingsProvider,
  type SentencePlayMode,
} from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import { SentencePlayerHandler } from '#/model/sentenceplayer/SentencePlayerHandler'
import type { SentencePlayerParams, SentencePlayerPopResult } from '#/model/sentences/SentencePlayerParams'
import { IconButton } from '#/ui/controls'
import { AssetIcon, EyeIcon, LineIcon, signs } from '#/ui/icon'
import { Pager } from '#/ui/list'
import { Navigator, useRoute, useRouteEvents } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { BottomButtonsRow } from '#/views/reading/BottomButtonsRow'
import { PlaybackSettingsDialog } from '#/views/reading/PlaybackSettingsDialog'
import { PlaylistDialog } from '#/views/reading/PlaylistDialog'
import { useAutoStopPicker } from '#/views/reading/useAutoStopPicker'
import { useStudySession } from '#/views/studytime/useStudySession'
import { TypingField } from '#/views/typing/TypingField'
import { playModes } from './playModes'
import { SentenceCard } from './SentenceCard'
import { SentenceDictationSettingsDialog } from './SentenceDictationSettingsDialog'
import styles from './SentencePlayer.module.css'
import { useDictation } from './useDictation'

/**
 * Maps a heading to its switches, and each setting's name to the text shown for it. It stands
 * outside the component so that the dialog gets the same object on each render.
 */
const switches = { 'Play Settings': { readTranslationEnable: 'Read Sentence Translation' } } as const

/** A card for each sentence, which follows what is heard, and the controls below. Leaving the page ends the sound. */
export function SentencePlayer(params: SentencePlayerParams) {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const sheets = useService(Sheets)
  const pickAutoStop = useAutoStopPicker()
  const settings = useService(SentencePlaybackSettingsProvider)
  const isMounted = useIsMounted()
  const { id } = useRoute()
  // The initializer runs for the first render only, so later renders share this player, and
  // changed params don't open another. The session below depends on that, as it is built on this
  // very object.
  const [player] = useState(() => SentencePlayerHandler.open(services, params))
  const [session] = useState(() => new SentencePlaybackSession(player, settings))
  const index = useStore(player, (state) => state.index)
  const status = useStore(player, (state) => state.status)
  const mode = useStore(settings, (state) => state.playMode)
  // The visibility is read from the provider itself and not from the state passed to the selector.
  // The subscription still matters, as it is what brings a change to the page.
  const isTranslationVisible = useStore(settings, () => settings.isTranslationVisible)
  const dictation = useDictation(params, session)
  const { sentences } = params
  const isDictation = mode === 'dictation'

  // What attend() returns is passed on to React as the cleanup. With braces around the body it
  // would be lost, and nothing would be undone when the page goes.
  useEffect(() => player.attend(), [player])
  // Another page on top, such as the dictation result, stops the sound. The method is passed
  // without its object, so it has to work when called as a plain function.
  useRouteEvents({ didPushNext: player.stop })
  // The result is renewed with each change of the index and not on leaving, so the latest position
  // is in place whichever way the page is closed.
  useEffect(
    () => void navigator.setResult(id, { currentIndex: index } satisfies SentencePlayerPopResult),
    [navigator, id, index],
  )
  useSentenceStudy(params, mode, isGoingOn(status))
  useFailureMessage(status)

  const showPlaylist = async () => {
    // Has to be read before session.rest(), so that it tells whether the sentences were playing
    // when the list was opened.
    const wasPlaying = player.isGoingOn
    session.rest()
    const chosen = await sheets.showCustomModalBottomSheet<number>(
      (sheet) => (
        <PlaylistDialog
          player={player}
          texts={sentences.map(({ sentence }) => sentence)}
          onSelect={sheet.close}
          isNumbered
        />
      ),
      { title: sprintf('Playlist'), showSplitDivider: true, fixedHeight: 'calc(100dvh - 200px)' },
    )
    // Closing the list without a choice falls back to the player's index at that moment, since the
    // index of this render may be outdated after the wait. The ?? matters because 0 is a valid
    // choice. If card 3 was playing and nothing is chosen, it skips to 3 and plays on. A page that
    // is gone by now must not start the sound again.
    if (isMounted.current) player.skipToIndex(chosen ?? player.state.index, wasPlaying)
  }
  // Kept behind useLatest because the dialog depends on isDictation, which changes with the mode,
  // whereas the function given to the cards is made only once.
  const showSettings = useLatest(() => {
    session.rest()
    void sheets.showCustomModalBottomSheet(
      <PlaybackSettingsDialog provider={settings} isSpeedOnly={isDictation} switches={switches} />,
      { title: sprintf('Settings') },
    )
  })
  // The outer arrow is the initializer and the inner one the value. The cards so get one
  // unchanging function, which looks up the current version when it is tapped.
  const [onSettingsTap] = useState(() => () => showSettings.current())
  const showDictationSettings = () => {
    session.rest()
    void sheets.showCustomModalBottomSheet(<SentenceDictationSettingsDialog settings={dictation.writing.settings} />, {
      title: sprintf('Dictation Settings'),
    })
  }
  const chooseTimer = async () => {
    session.rest()
    const timeClose = await pickAutoStop(settings.state.timeClose)
    // Only undefined counts as no answer, so a falsy choice such as 0 would still be stored.
    if (timeClose !== undefined) settings.change({ timeClose })
  }
  const chooseMode = async () => {
    session.rest()
    // Object.keys is typed as plain strings, hence the cast, which holds as long as playModes has
    // no keys but modes.
    const options = (Object.keys(playModes) as SentencePlayMode[]).map((value) => {
      const { title, icon } = playModes[value]
      return { value, icon, title: sprintf(title) }
    })
    const chosen = await sheets.showOptionsPicker({ title: sprintf('Select Mode'), options, selected: mode })
    if (!chosen || chosen === mode) return
    // A fresh run is set before the mode changes, so a dictation entered from another mode starts
    // from zero instead of adding to the earlier counts. Picking dictation again during one has
    // returned above and keeps the run.
    if (chosen === 'dictation') dictation.begin()
    session.changeMode(chosen)
  }

  // The typing field needs both the dictation mode and a writer. The writer is undefined until a
  // card borrows the field, so up to then there is no input to take the keys.
  return (
    <BasePage
      title={sprintf('Sentence Player')}
      leading={<BackIconPanel />}
      decoration="right"
      isResizedForKeyboard={isDictation}
      actions={
        <>
          {mode !== 'blind_listen' && (
            <IconButton
              label={sprintf('Show Translation')}
              aria-pressed={isTranslationVisible}
              onClick={() => settings.toggleTranslationVisibility()}
            >
              <EyeIcon isCrossed={!isTranslationVisible} />
            </IconButton>
          )}
          {isDictation ? (
            <>
              <IconButton label={sprintf('Dictation Statistics')} onClick={() => void dictation.showResult()}>
                <LineIcon path={signs.statistics} strokeWidth={3} />
              </IconButton>
              <IconButton label={sprintf('Dictation Settings')} onClick={showDictationSettings}>
                <AssetIcon name="ic_glossary_set_color" />
              </IconButton>
            </>
          ) : (
            <IconButton label={sprintf('Auto-Stop')} onClick={() => void chooseTimer()}>
              <AssetIcon name="ic_glossary_player_timer_color" />
            </IconButton>
          )}
        </>
      }
    >
      <div className={styles.player}>
        <Pager count={sentences.length} index={index} onIndexChange={session.turnTo} hasOwnButtons>
          {(page) => {
            // An index outside the list gives undefined, and the page is then left blank instead
            // of failing in the card.
            const sentence = sentences[page]
            return (
              sentence && (
                <SentenceCard
                  sentence={sentence}
                  index={page}
                  total={sentences.length}
                  isActive={page === index}
                  player={player}
                  writing={dictation.writing}
                  onSettingsTap={onSettingsTap}
                />
              )
            )
          }}
        </Pager>
        <BottomButtonsRow
          status={status}
          onPlayClick={session.togglePlayPause}
          onPlayListClick={() => void showPlaylist()}
          onPlayPreClick={session.previousSentence}
          onPlayNextClick={session.nextSentence}
          trailing={
            <IconButton label={sprintf('Select Mode')} className={styles.mode} onClick={() => void chooseMode()}>
              {playModes[mode].icon}
            </IconButton>
          }
        />
        {isDictation && dictation.writer && <TypingField ref={dictation.writing.field} run={dictation.writer} />}
      </div>
    </BasePage>
  )
}

/** Counts the time also while the phone is in the pocket, as long as something is heard. */
function useSentenceStudy(params: SentencePlayerParams, mode: SentencePlayMode, isHeard: boolean) {
  // The source comes first: an article is booked under its articleId, as
  // article_knowledge_sentence if it was opened from the knowledge page and otherwise as
  // article_intensive. Any other source is booked under bookId, and only there does the mode
  // matter, so switching to dictation changes the activity of a folder but not that of an article.
  const isArticle = params.sourceMode === 'article'
  const ofArticle = params.isFromKnowledgePage ? 'article_knowledge_sentence' : 'article_intensive'
  const ofFolder = mode === 'dictation' ? 'sentence_dictation' : 'sentence_player'
  useStudySession(
    isArticle ? ofArticle : ofFolder,
    isArticle ? params.articleId : params.bookId,
    isArticle ? 'article' : 'sentence',
    { isHeard },
  )
}

function useFailureMessage(status: ReadingStatus) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  // Tied to the status, so the message comes on entering one of the two states and not with each
  // redraw. Going from waiting to failed shows it a second time.
  useEffect(() => {
    if (status === 'waiting' || status === 'failed')
      showToast(sprintf('The sentences can not be played. Please check your network.'))
  }, [status, showToast, sprintf])
}
