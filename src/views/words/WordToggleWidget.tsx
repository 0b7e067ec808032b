import { Fragment, useEffect, useRef, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { AutoSizeText } from '#/ui/panel'
import styles from './WordToggleWidget.module.css'

interface WordToggleWidgetProps {
  word: string
  /** The word divided by hyphens, if it can be. */
  syllable?: string | null
}

/** A headword, in syllables while it is heard and after a tap. Its size and colour are those of its place. */
export function WordToggleWidget({ word, syllable }: WordToggleWidgetProps) {
  const isHeard = useStore(useService(WordVoicePlayer), ({ status, voiceSource }) => {
    const isMeant =
      voiceSource?.content === word || voiceSource?.content === WordVoiceSource.fromSpellWord(word).content
    return isMeant && (status === 'BUFFERING' || status === 'PLAYING')
  })
  const [isDivided, setDivided] = useState(false)
  const isTapped = useRef(false)
  useEffect(() => {
    if (!isTapped.current) setDivided(isHeard)
  }, [isHeard])

  if (word.includes(' ')) return <AutoSizeText text={word} maxFontSize={28} className={styles.word} />
  const syllables = syllable?.trim().replaceAll('-', '•') || word
  if (syllables === word) return <span className={styles.word}>{word}</span>
  const toggle = () => {
    isTapped.current = !isDivided
    setDivided(!isDivided)
  }
  return (
    <button
      type="button"
      className={styles.word}
      aria-label={word}
      data-divided={isDivided || undefined}
      onClick={toggle}
    >
      {isDivided ? syllables : <Breakable pieces={syllables.split('•')} />}
    </button>
  )
}

/** Where a line is too short for the whole word, it ends with a syllable. */
const Breakable = ({ pieces }: { pieces: readonly string[] }) =>
  pieces.map((piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a piece is nothing but its text
    <Fragment key={index}>
      {index > 0 && <wbr />}
      {piece}
    </Fragment>
  ))
