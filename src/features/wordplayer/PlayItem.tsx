/*
 * Shows one word of the player as a card, with its pronunciation, definition and examples, and two
 * buttons below. The details are loaded per card, and the playback settings decide whether the
 * phonetic is shown. A tap on the card is handed to the caller, while the buttons act on the word
 * itself: one collects it, the other opens its page.
 */
import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { PlaybackSettingsProvider } from '#/model/wordplayer/PlaybackSettingsProvider'
import { WordDetails } from '#/model/words/WordDetails'
import { WordRepository } from '#/model/words/WordRepository'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { ReadingCard } from '#/views/reading/ReadingCard'
import { ExamplePageView } from '#/views/words/ExamplePageView'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { useFavoriteWord } from '#/views/words/useFavoriteWord'
import { useWordDetails } from '#/views/words/useWordDetails'
import { WordDescriptionView } from '#/views/words/WordDescriptionView'
import { WordPhoneticView } from '#/views/words/WordPhoneticView'
import { WordToggleWidget } from '#/views/words/WordToggleWidget'
import styles from './PlayItem.module.css'

interface PlayItemProps {
  /**
   * The spelling of the list. It is used for the heading and the buttons even where the entry
   * found has another one.
   */
  word: string
  /** The place in the list. */
  indexText: string
  /**
   * Called on a tap on the card, not by a button of its own.
   */
  onSettingClick: () => void
}

/** The card of a word: what the player reads of it, to look at. */
export function PlayItem({ word, indexText, onSettingClick }: PlayItemProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const repository = useService(WordRepository)
  // The details belong to the word of the first render, so a card has to be mounted anew to show
  // another word.
  const [details] = useState(() => new WordDetails(word, repository))
  const { entry, status, retry } = useWordDetails(details)
  const settings = useStore(useService(PlaybackSettingsProvider), (state) => state)
  // The entry may be that of another form. For `apples` with the entry `apple` this is false, and
  // syllables and phonetic are left out because they would belong to the other word. `Apple` and
  // `apple` count as equal.
  const isEntry = word.toLowerCase() === entry.word.toLowerCase()
  // A definition is shown as soon as there is one, whatever the status says. Only without it does
  // the status choose between placeholder, a note that there is no data, and a button to try
  // again.
  const definition = entry.getDefinition()
  return (
    <ReadingCard label={word} indexText={indexText} settings={settings} onClick={onSettingClick}>
      <div className={`${styles.body} ${CommonStyle.softEdges}`}>
        <h2 className={styles.word} lang="en">
          <WordToggleWidget word={word} syllable={isEntry ? entry.syllable : null} />
        </h2>
        {settings.showPhonetic && isEntry && entry.phonetic.length > 0 && (
          <WordPhoneticView word={word} phonetic={entry.phonetic} className={styles.phonetic} />
        )}
        <section className={styles.definition}>
          <h3>{sprintf('Explain')}</h3>
          {definition && <WordDescriptionView text={definition} />}
          {!definition && status === 'loading' && <div className={styles.placeholder} aria-busy />}
          {!definition && status === 'ready' && <p>{sprintf('No Data')}</p>}
          {!definition && status === 'failed' && (
            <Button variant="text" onClick={retry}>
              {sprintf('Load failed, click to try again.')}
            </Button>
          )}
        </section>
        {entry.hasExamples() && <ExamplePageView key={entry.dictId} entry={entry} tipsScene="playerExamplePage" />}
      </div>
      <div className={styles.actions}>
        <CollectButton word={word} />
        <Button variant="text" onClick={() => navigateToWordPage(navigator, word)}>
          {sprintf('See Definition')}
        </Button>
      </div>
    </ReadingCard>
  )
}

/**
 * Adds the word to the glossary or takes it out, with a label that follows the present state.
 */
function CollectButton({ word }: { word: string }) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const [isFavorite, toggle] = useFavoriteWord(word)
  // While the glossary loads, whether the word is in it isn't settled. The button is then made
  // invisible rather than left out, so it keeps its room and the one beside it doesn't move.
  const isKnown = useStore(useService(GlossaryProvider), ({ status }) => status !== 'loading')
  const change = async () => {
    // The label comes from `isFavorite` and isn't set here, so a toggle that fails needs nothing
    // but the toast.
    if (!(await toggle())) showToast(sprintf('Operation failed, please try again'))
  }
  return (
    <Button variant="text" style={{ visibility: isKnown ? undefined : 'hidden' }} onClick={() => void change()}>
      {sprintf(isFavorite ? 'Remove from Glossary' : 'Add to Glossary')}
    </Button>
  )
}
