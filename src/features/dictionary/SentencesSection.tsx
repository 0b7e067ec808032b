/*
 * Lists the sentences of one part of a word's entry, each with a button to hear it and one to
 * collect it. A tap on a word within a sentence looks that word up in a dialog above the page.
 */
import { useSprintf } from '#/i18n/react'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { VoiceButton } from '#/views/voice/VoiceButton'
import { ExampleSentence } from '#/views/words/ExampleSentence'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import { CollectButton } from './CollectButton'
import styles from './SentencesSection.module.css'

interface SentencesSectionProps {
  entry: DictionaryEntry
  sentences: readonly WordSentenceEntry[]
}

/** Phrases or examples, in which the word stands out. */
export function SentencesSection({ entry, sentences }: SentencesSectionProps) {
  const sprintf = useSprintf()
  const showWordInfoDialog = useWordInfoDialog()
  // The word of the page itself is left out, whatever its case: on the page of "apple" a tap on
  // "Apple" does nothing, while "pie" opens the dialog.
  const explain = (tapped: string) => {
    if (tapped.toLowerCase() !== entry.word.toLowerCase()) void showWordInfoDialog(tapped)
  }
  // The number comes from the place in the whole list, so an entry without text leaves a gap: if
  // the second of three is empty, the others are numbered 1 and 3.
  return (
    <ol className={styles.sentences}>
      {sentences.map(
        (sentence, index) =>
          sentence.s && (
            <li key={sentence.s} value={index + 1}>
              <ExampleSentence entry={entry} sentence={sentence} onTap={explain} />
              <div className={styles.actions}>
                <VoiceButton
                  source={WordVoiceSource.fromSentence(sentence)}
                  size={16}
                  text={` ${sprintf('word.Pronunciation')}`}
                />
                <CollectButton word={entry.word} sentence={sentence} />
              </div>
            </li>
          ),
      )}
    </ol>
  )
}
