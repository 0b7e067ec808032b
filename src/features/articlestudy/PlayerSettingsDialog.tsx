/*
 * Fills the general playback settings dialog with the switches of the article player and the
 * provider that holds their values.
 */
import { useService } from '#/base/react'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import { PlaybackSettingsDialog } from '#/views/reading/PlaybackSettingsDialog'

/**
 * Outer keys name the groups, inner keys the settings, and the values are their labels. An inner
 * key has to match the provider's state, as showTranslation does, which the sentence list reads
 * there.
 */
const switches = {
  'Play Settings': {
    isRepeatPlay: 'player.Loop',
    showTranslation: 'Show Translated Subtitles',
    highlightCollectedWords: 'Highlight Collected Words',
  },
  'Steps of Auto Echo': {
    showAutoEchoWithEcho: 'Recall the sentence first',
    showAutoEchoWithPlay: 'Hear your recording',
  },
} as const

/** The content of the article player's settings sheet. */
export const PlayerSettingsDialog = () => (
  <PlaybackSettingsDialog provider={useService(LearningPlayerSettingsProvider)} switches={switches} />
)
