/*
 * Draws one sentence in the frame of a reading card, with a body for reading, listening or
 * writing, as the play mode says. The settings come from their provider and not from the parent,
 * so a change of mode reaches the card although it is memoized.
 */
import { memo } from 'react'
import { useService, useStore } from '#/base/react'
import { SentencePlaybackSettingsProvider } from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import type { SentencePlayerHandler } from '#/model/sentenceplayer/SentencePlayerHandler'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { ReadingCard } from '#/views/reading/ReadingCard'
import { PlayItemByBlind } from './PlayItemByBlind'
import { PlayItemByDictation } from './PlayItemByDictation'
import { PlayItemByNormal } from './PlayItemByNormal'
import type { Writing } from './useDictation'

interface SentenceCardProps {
  sentence: UserSentenceBookSentence
  /**
   * Counted from 0 and shown from 1: index 0 of 12 reads "1 / 12".
   */
  index: number
  total: number
  /** Whether it is the card in sight. */
  isActive: boolean
  player: SentencePlayerHandler
  writing: Writing
  onSettingsTap: () => void
}

/** A sentence as the learner wants to meet it. While the finger turns the cards, none is drawn again. */
export const SentenceCard = memo(({ index, total, player, writing, onSettingsTap, ...card }: SentenceCardProps) => {
  const { sentence, isActive } = card
  const provider = useService(SentencePlaybackSettingsProvider)
  // The whole state is taken, so that a change of it draws the card anew; the visibility of the
  // translation is read from the provider in that same drawing.
  const settings = useStore(provider, (state) => state)
  const translation = provider.isTranslationVisible ? sentence.translation : null
  const mode = settings.playMode
  return (
    <ReadingCard
      indexText={`${index + 1} / ${total}`}
      settings={settings}
      isSpeedOnly={mode === 'dictation'}
      onClick={onSettingsTap}
    >
      {mode === 'normal' && <PlayItemByNormal text={sentence.sentence} translation={translation} player={player} />}
      {mode === 'blind_listen' && <PlayItemByBlind player={player} />}
      {mode === 'dictation' && (
        <PlayItemByDictation
          text={sentence.sentence}
          translation={translation}
          index={index}
          isActive={isActive}
          writing={writing}
        />
      )}
    </ReadingCard>
  )
})
