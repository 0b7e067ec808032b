import { useMemo } from 'react'
import { useSprintf } from '#/i18n/react'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { InteractivePlusText } from '#/ui/wordtext'
import { VoiceButton } from '#/views/voice/VoiceButton'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import styles from './SentencesSection.module.css'

interface SentencesSectionProps {
  entry: DictionaryEntry
  sentences: readonly WordSentenceEntry[]
}

/** Phrases or examples, in which the word stands out. */
export function SentencesSection({ entry, sentences }: SentencesSectionProps) {
  const sprintf = useSprintf()
  const showWordInfoDialog = useWordInfoDialog()
  const { word, highlightWords } = entry
  const bold = useMemo(
    () => new Map(highlightWords.map((form) => [form.toLowerCase(), styles.highlight ?? ''])),
    [highlightWords],
  )
  const explain = (tapped: string) => {
    if (tapped.toLowerCase() !== word.toLowerCase()) void showWordInfoDialog(tapped)
  }
  return (
    <ol className={styles.sentences}>
      {sentences.map(
        ({ i, s, t, q }, index) =>
          s && (
            <li key={s} value={index + 1}>
              <InteractivePlusText text={s} highlightWords={bold} onTap={explain} className={styles.text} />
              {t?.trim() && (
                <p dir="auto" className={styles.translation}>
                  {t}
                </p>
              )}
              {q?.trim() && (
                <p dir="auto" className={styles.note}>
                  {q}
                </p>
              )}
              <div className={styles.actions}>
                <VoiceButton
                  source={i ? WordVoiceSource.fromID(i, { rawContent: s }) : WordVoiceSource.fromText(s)}
                  size={16}
                  text={` ${sprintf('word.Pronunciation')}`}
                />
              </div>
            </li>
          ),
      )}
    </ol>
  )
}
