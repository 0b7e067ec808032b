/*
 * Joins a pager of word cards to a player that is opened once for the playlist. The player's index
 * is the single source of the place: buttons, swipes and the playlist sheet ask the player to
 * skip, and the pager follows its state. Whether a skip is heard depends on the learner's last
 * choice and on the player's status. Sheets for the playlist, the settings and the auto-stop timer
 * work on the same player or its settings.
 */
import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { isGoingOn } from '#/model/reading/ReadingHandler'
import { GlossaryPlayerHandler, type Playlist } from '#/model/wordplayer/GlossaryPlayerHandler'
import { PlaybackSettingsProvider } from '#/model/wordplayer/PlaybackSettingsProvider'
import { IconButton } from '#/ui/controls'
import { AssetIcon } from '#/ui/icon'
import { Pager } from '#/ui/list'
import { EmptyView } from '#/ui/loading'
import { useRouteEvents } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { BottomButtonsRow } from '#/views/reading/BottomButtonsRow'
import { PlaybackSettingsDialog } from '#/views/reading/PlaybackSettingsDialog'
import { PlaylistDialog } from '#/views/reading/PlaylistDialog'
import { useAutoStopPicker } from '#/views/reading/useAutoStopPicker'
import { PlayItem } from './PlayItem'
import styles from './WordPlayer.module.css'

/**
 * The outer key titles a group, the inner ones are names of settings with their labels.
 */
const switches = {
  'Play Settings': {
    showPhonetic: 'Show Phonetic',
    spellWordEnable: 'Spell the word',
    readExplainEnable: 'Read Explain',
    readSentenceEnable: 'Read Sentences',
  },
} as const

/** A card for each word, which follows what is heard, and the controls below. Leaving the page ends the sound. */
export function WordPlayer({ playlist }: { playlist: Playlist }) {
  const sprintf = useSprintf()
  const services = useServices()
  const sheets = useService(Sheets)
  const pickAutoStop = useAutoStopPicker()
  const settings = useService(PlaybackSettingsProvider)
  const { showToast } = useService(Toasts)
  // Opened in the initialiser so that later renders keep the same player; another playlist needs a
  // new mount.
  const [player] = useState(() => GlossaryPlayerHandler.open(services, playlist))
  const index = useStore(player, (state) => state.index)
  const status = useStore(player, (state) => state.status)
  /** What the learner chose last with the play button: a word that is turned to is then heard at once. */
  const [isWanted, setWanted] = useState(false)
  const { words } = playlist

  // `stop` itself is returned as the cleanup, so it runs on unmount. It is called without its
  // object here and in the route event, and must not depend on `this`.
  useEffect(() => player.stop, [player])
  // A page pushed on top need not unmount this one, so the cleanup above wouldn't be enough.
  useRouteEvents({ didPushNext: player.stop })
  // Tells of a problem when the status turns to one of the two, not on each render in between.
  useEffect(() => {
    if (status === 'waiting' || status === 'failed')
      showToast(sprintf('The words can not be played. Please check your network.'))
  }, [status, showToast, sprintf])

  // A headset may have started the sound.
  const turnTo = (next: number) => player.skipToIndex(next, isWanted || isGoingOn(status))
  // Playing starts from the current index by way of a skip, while pausing leaves the place alone.
  // The choice is remembered, so after a pause the next card turned to stays silent, and after
  // play it is heard even if the sound has ended meanwhile.
  const play = (isPlaying: boolean) => {
    setWanted(isPlaying)
    if (isPlaying) player.skipToIndex(index)
    else player.pause()
  }
  const showPlaylist = () =>
    void sheets.showCustomModalBottomSheet(
      (sheet) => (
        <PlaylistDialog
          player={player}
          texts={words}
          onSelect={(next) => {
            // Follows the same rule as a swipe: picking a word while nothing is wanted or going on
            // only moves the card.
            turnTo(next)
            sheet.close()
          }}
        />
      ),
      { title: sprintf('PlayList'), showSplitDivider: true, fixedHeight: 'calc(100dvh - 200px)' },
    )
  // `isWanted` stays as it is: if play was chosen before, the next card that is turned to is heard
  // again.
  const showSettings = () => {
    player.skipToIndex(index, false) // what is changed holds for all of the word, also when a headset goes on with it
    void sheets.showCustomModalBottomSheet(<PlaybackSettingsDialog provider={settings} switches={switches} />, {
      title: sprintf('Settings'),
    })
  }
  // The sound pauses while the learner picks and isn't resumed here.
  const chooseTimer = async () => {
    player.pause()
    // `undefined` means that nothing was picked and the setting stays. The check is for just that
    // value, so other falsy answers are stored.
    const timeClose = await pickAutoStop(settings.state.timeClose)
    if (timeClose !== undefined) settings.change({ timeClose })
  }

  // An empty playlist gets neither pager nor controls, so no index is asked for. Pages count from
  // 0 but are shown from 1: page 0 of 20 words reads `1/20`.
  return (
    <BasePage
      title={sprintf('Play Mode')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        <IconButton label={sprintf('Auto-Stop')} onClick={() => void chooseTimer()}>
          <AssetIcon name="ic_glossary_player_timer_color" />
        </IconButton>
      }
    >
      {words.length === 0 ? (
        <EmptyView />
      ) : (
        <div className={styles.player}>
          <Pager count={words.length} index={index} onIndexChange={turnTo} hasOwnButtons>
            {(page) => (
              <PlayItem
                word={words[page] ?? ''}
                indexText={`${page + 1}/${words.length}`}
                onSettingClick={showSettings}
              />
            )}
          </Pager>
          <BottomButtonsRow
            status={status}
            onPlayClick={play}
            onPlayListClick={showPlaylist}
            onPlayPreClick={() => turnTo(player.previousIndex)}
            onPlayNextClick={() => turnTo(player.nextIndex)}
            onPlaySetClick={showSettings}
          />
        </div>
      )}
    </BasePage>
  )
}
