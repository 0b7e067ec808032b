/*
 * Lays out the summary of a finished dictation from its props: figures for time, sentences, words
 * and accuracy, then the misspelled words. The numbers arrive ready, so they only get a label and
 * a unit here. The mistake words go two ways: each becomes a row that looks up its own definition,
 * and the whole list goes to the button that adds it to the glossary.
 */
import { useBusy, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import type { DictationResult } from '#/model/sentenceplayer/DictationRun'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { ActivityHeaderBackground, Figures } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { Amount } from '#/views/studytime/Amount'
import { Definition } from '#/views/words/Definition'
import { FavoriteWordButton } from '#/views/words/FavoriteWordButton'
import { useWordDefinition } from '#/views/words/useWordDefinition'
import styles from './SentenceDictationResultPage.module.css'

const trophy =
  'M7.5 4h9v5.500a4.500 4.500 0 0 1-9 0zM7.500 5.500H4.500c0 3.500 1 5 3.300 5.300M16.500 5.500h3c0 3.500-1 5-3.300 5.300M12 14v3.500M8.500 20c0-1.600 1.200-2.500 3.500-2.500s3.500.9 3.500 2.500z'

interface SentenceDictationResultPageProps extends DictationResult {
  articleTitle: string
}

/** What a dictation has come to, and the words that are worth another look. */
export function SentenceDictationResultPage({
  articleTitle,
  mistakeWords,
  ...result
}: SentenceDictationResultPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  // A title of nothing but spaces becomes an empty string, which is falsy, so the article line in
  // the header is left out.
  const title = articleTitle.trim()
  // The translated labels are the keys of this object. They must therefore differ in every
  // language, or a later figure would replace an earlier one, and the order written here is the
  // order of the keys.
  const figures = {
    [sprintf('Study Duration')]: <Amount value={result.studyMinutes} unit={sprintf('unit.min')} />,
    [sprintf('Completed Sentences')]: (
      <Amount value={result.completedSentences} unit={sprintf('unit.sentences', result.completedSentences)} />
    ),
    [sprintf('Spelled Words')]: <Amount value={result.totalWords} unit={sprintf('unit.words', result.totalWords)} />,
    [sprintf('Accuracy')]: <Amount value={result.accuracy} unit="%" />,
  }
  // An empty list of mistakes has two meanings, told apart by totalWords: after 12 spelled words
  // it earns the praise, after 0 it means that nothing was practised. In the filled list each word
  // is its own React key, so a word must not occur twice.
  return (
    <BasePage
      hasAppBar={false}
      bottomBar={
        <div className={styles.bottom}>
          <Button onClick={() => navigator.pop()}>{sprintf('Finish Practice')}</Button>
        </div>
      }
    >
      <header className={styles.header}>
        <ActivityHeaderBackground>
          <div className={styles.headline}>
            <CloseIconPanel color="inherit" />
            <div className={styles.title}>
              <h1>{sprintf('Spelling Statistics')}</h1>
              {title && <p className={CommonStyle.clamped}>{sprintf('Article: %s', title)}</p>}
            </div>
            <LineIcon path={trophy} size={44} strokeWidth={1.4} />
          </div>
        </ActivityHeaderBackground>
      </header>
      <div className={styles.result}>
        <section className={styles.statistics}>
          <h2>{sprintf('Study Statistics')}</h2>
          <Figures figures={figures} />
        </section>
        <div className={styles.head}>
          <h2>{sprintf('Mistake Words')}</h2>
          <ImportButton words={mistakeWords} />
        </div>
        {mistakeWords.length === 0 ? (
          <p className={styles.praise}>
            {sprintf(result.totalWords > 0 ? 'Great, No Mistakes!' : 'No practice data yet')}
          </p>
        ) : (
          <ul className={styles.words}>
            {mistakeWords.map((word) => (
              <MistakeWord key={word} word={word} />
            ))}
          </ul>
        )}
      </div>
    </BasePage>
  )
}

/**
 * The button is there for an empty list as well, and a tap then gives a toast instead of calling
 * the glossary.
 */
function ImportButton({ words }: { words: readonly string[] }) {
  const sprintf = useSprintf()
  const glossary = useService(GlossaryProvider)
  const { showToast } = useService(Toasts)
  const [isImporting, whileImporting] = useBusy()
  const importWords = async () => {
    if (words.length === 0) return showToast(sprintf('No mistakes to import'))
    const { addedCount, existingCount } = await whileImporting(glossary.addItems(words))
    // Words that the glossary held before also count as a success: 0 added and 4 existing make 4,
    // so the toast reports 0 imported words. Only 0 and 0 is taken as a failure.
    if (addedCount + existingCount === 0) showToast(sprintf('Import failed, please try again'))
    else showToast(sprintf('Imported %s words to glossary', addedCount))
  }
  return (
    <Button variant="text" isBusy={isImporting} onClick={() => void importWords()}>
      {sprintf('Import to Glossary')}
    </Button>
  )
}

/**
 * Each row is a component of its own because the lookup is a hook, which can't be called in the
 * loop over a list of changing length.
 */
function MistakeWord({ word }: { word: string }) {
  // As long as there is no description, the meaning stays blank, while the word and its favorite
  // button are shown regardless.
  const found = useWordDefinition(word)
  return (
    <li className={styles.word}>
      <div className={styles.texts}>
        <b lang="en">{word}</b>
        <div className={styles.meaning}>{found?.description && <Definition text={found.description} />}</div>
      </div>
      <FavoriteWordButton word={word} />
    </li>
  )
}
