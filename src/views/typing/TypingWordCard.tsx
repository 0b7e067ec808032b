import { type ReactNode, useEffect, useRef } from 'react'
import { useStore } from '#/base/react'
import { type Store, ValueStore } from '#/base/Store'
import { nothingTyped } from '#/model/typing/TypingInputHandler'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { animate } from '#/ui/motion'
import { VoiceButton } from '#/views/voice/VoiceButton'
import { TypingLetters } from './TypingLetters'
import styles from './TypingWordCard.module.css'

/** In place of a strategy where nothing is hidden. */
const nothingHidden: Store<object> = new ValueStore(null)

interface TypingWordCardProps {
  run: WordTypingController
  /** Of the word in the run. */
  index: number
  /** Under the typed text. */
  footer?: ReactNode
}

/** One word of an exercise, with its sound and its meanings. */
export function TypingWordCard({ run, index, footer }: TypingWordCardProps) {
  const isCurrent = useStore(run, (state) => state.currentIndex === index)
  const input = useStore(run, ({ input, finished }) => {
    if (isCurrent) return input
    return finished?.index === index ? finished.input : nothingTyped
  })
  const isHintShown = useStore(run, (state) => isCurrent && state.isHintShown)
  const entry = useStore(run, (state) => state.entries.get(index))
  useStore(run.hideStrategy ?? nothingHidden, (state) => state) // which letters are hidden may change at any time
  const text = run.words[index] ?? ''
  const card = useShaking(useStore(run, (state) => (isCurrent ? state.shakes : 0)))
  const phonetic = entry?.spokenPhonetic
  // Of a word that no dictionary has, a dictation gives nothing but its sound.
  const canBeHeard = phonetic || (entry && run.isSpoken)
  const isOwnEntry = entry?.word.toLowerCase() === text.toLowerCase()
  const meanings = entry?.getParsedDefinitionList() ?? []

  return (
    <div className={styles.place}>
      <div ref={card} className={styles.card}>
        <TypingLetters text={text} input={input} hideStrategy={run.hideStrategy} isHintShown={isHintShown} />
        {footer}
        {canBeHeard && (
          <VoiceButton
            source={WordVoiceSource.fromText(text)}
            size={16}
            color="var(--primary-text)"
            // The entry of "went" is that of "go", which sounds different.
            trailingWidget={
              isOwnEntry && phonetic && <bdi lang="en-fonipa" className={styles.phonetic}>{`/${phonetic}/`}</bdi>
            }
          />
        )}
        {meanings.length > 0 && (
          <p className={styles.meanings} dir="auto">
            {meanings.map(({ partOfSpeech, meaning }) => (
              <span key={partOfSpeech + meaning} className={styles.meaning}>
                {partOfSpeech && <i className={styles.partOfSpeech}>{`${partOfSpeech} `}</i>}
                {meaning}
              </span>
            ))}
          </p>
        )}
      </div>
    </div>
  )
}

/** Shakes an element whenever the number changes. */
function useShaking(shakes: number) {
  const element = useRef<HTMLDivElement>(null)
  const last = useRef(shakes)
  useEffect(() => {
    if (shakes > last.current && element.current)
      animate(element.current, { translate: ['0', '10px', '0', '10px', '0'] }, { duration: 600 })
    last.current = shakes
  }, [shakes])
  return element
}
