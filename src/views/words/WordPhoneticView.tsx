/*
 * Turns a word's list of phonetics into one or two buttons, each showing an accent and its
 * transcription and saying the word when tapped. The list is read by position, British before
 * American, and the resulting items feed both the buttons and the optional automatic playing. Taps
 * go through `useSay`, while automatic playing calls the player directly.
 */
import { useEffect } from 'react'
import { useLatest, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { useSay } from '#/views/voice/useSay'
import { useVoicePlayState } from '#/views/voice/VoiceButton'
import styles from './WordPhoneticView.module.css'

interface Pronunciation {
  /**
   * Passed to the voice source, and also the React key of the item, so no two items of a word may
   * share it.
   */
  readonly language: string
  readonly label: TextKey
  readonly phonetic?: string
}

/** @param phonetic British and American, as far as they are known. */
function listPronunciations([british, american]: readonly string[]): Pronunciation[] {
  // An empty list still yields this item without a phonetic, so the word can be heard even when
  // there is nothing to read.
  const inAmerica = { language: 'en-US', label: 'U.S.', phonetic: american } as const
  if (british === undefined) return [inAmerica]
  const inBritain = { language: 'en-GB', label: 'U.K.', phonetic: british } as const
  return american === undefined ? [inBritain] : [inBritain, inAmerica]
}

interface WordPhoneticViewProps {
  word: string
  phonetic: readonly string[]
  /** Says the word once, when the view is first shown. */
  isAutoPlay?: boolean
  /** Only the American one, if it is known. */
  showSingleItem?: boolean
  className?: string
}

/**
 * How a word is pronounced, to read and to hear. `--phonetic-foreground`, `--phonetic-background` and `--phonetic-text`
 * give it the colours of its place.
 */
export function WordPhoneticView({
  word,
  phonetic,
  isAutoPlay,
  showSingleItem,
  className = '',
}: WordPhoneticViewProps) {
  const player = useService(WordVoicePlayer)
  // The last item is the American one if both are known: two phonetics leave U.S., a single one
  // leaves U.K.
  const items = listPronunciations(phonetic).slice(showSingleItem ? -1 : 0)

  // Kept out of the effect's dependencies, so that a changed `isAutoPlay` or a phonetic arriving
  // later doesn't say the same word again; a new word does play.
  const first = useLatest({ isAutoPlay, language: items.at(-1)?.language })
  useEffect(() => {
    const { isAutoPlay, language } = first.current
    if (isAutoPlay) void player.play(WordVoiceSource.fromText(word, { language }))
  }, [player, word, first])

  return (
    <div className={`${styles.items} ${className}`}>
      {items.map((item) => (
        <PhoneticItem key={item.language} word={word} {...item} />
      ))}
    </div>
  )
}

function PhoneticItem({ word, language, label, phonetic }: Pronunciation & { word: string }) {
  const sprintf = useSprintf()
  const say = useSay()
  // Made anew on each render; the play state is looked up by its key.
  const source = WordVoiceSource.fromText(word, { language })
  const state = useVoicePlayState(source.key)
  return (
    <button
      type="button"
      className={`${styles.item} ${CommonStyle.touchTarget}`}
      aria-busy={state === 'loading'}
      onClick={() => void say(source)}
    >
      <span className={styles.pill} data-state={state}>
        <bdi>{sprintf(label)}</bdi>
        {state === 'loading' ? <Spinner size={14} /> : <Icon name="iconAudio3" size={14} />}
      </span>
      {phonetic && <bdi lang="en-fonipa">{`/${phonetic}/`}</bdi>}
    </button>
  )
}
