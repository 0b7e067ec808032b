/*
 * Runs one sentence of the dictation as a typing exercise with a single word. Results go to
 * `writing`, which the cards share along with its input field; the active card borrows that field
 * for its own run.
 */
import { useLayoutEffect } from 'react'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { useWordTyping } from '#/views/typing/useWordTyping'
import { WordTypingWidget } from '#/views/typing/WordTypingWidget'
import styles from './playItems.module.css'
import type { Writing } from './useDictation'

interface PlayItemByDictationProps {
  text: string
  translation: string | null
  index: number
  isActive: boolean
  writing: Writing
}

/** The learner writes what is heard. To the typing exercise the sentence is one long word. */
export function PlayItemByDictation({ text, translation, index, isActive, writing }: PlayItemByDictationProps) {
  const run = useWordTyping({
    words: [text],
    entries: [new DictionaryEntry(text)],
    hideStrategy: writing.settings,
    playWordAudio: false,
    adviceOffset: 0,
    // `run` is the very constant being declared here, so these callbacks may only be called after
    // the hook has returned.
    onWordComplete: () => writing.count(index, run),
    onComplete: () => writing.complete(index, run),
  })
  // A layout effect, so the field has changed hands before the browser paints. A completed run is
  // reset first, and the field then gets a fresh one.
  useLayoutEffect(() => {
    if (!isActive) return
    if (run.state.status === 'completed') run.reset() // the learner has come back to it
    writing.borrowField(run)
  }, [isActive, run, writing])
  const footer = translation && (
    <p className={styles.translation} dir="auto">
      {translation}
    </p>
  )
  return (
    <div className={styles.writing}>
      <WordTypingWidget run={run} sharedField={writing.field} footer={footer} />
    </div>
  )
}
