/*
 * Draws one word of a collection as a swipeable row whose behaviour depends on the selection
 * object handed in by the caller. While no selection is active, the row offers copy and delete by
 * swiping, a voice button, and a tap that opens the word's page. A long press begins a selection
 * with this word, after which the same row shows a check mark and a tap toggles it. The row keeps
 * no state for this itself: it asks the selection on each render, with the word's text as the key.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { CheckCircle } from '#/ui/controls'
import { useLongPress } from '#/ui/gesture'
import { type Selection, SwipeRow, useSwipeActions } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { TextCopier, Toasts } from '#/ui/toast'
import { VoiceButton } from '#/views/voice/VoiceButton'
import { WordRow } from '#/views/wordbooks/WordRow'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { useWordDefinition } from '#/views/words/useWordDefinition'
import styles from './GlossaryWordItem.module.css'

/** A collected word: a tap opens its page, a long press begins to choose words. */
export function GlossaryWordItem({ item, selection }: { item: GlossaryWord; selection: Selection }) {
  const { word } = item
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const glossary = useService(GlossaryProvider)
  const copier = useService(TextCopier)
  const { showToast } = useService(Toasts)
  const isChosen = selection.isActive && selection.has(word)
  // While a selection is active the condition stops short, so another long press does not call
  // begin again.
  const longPress = useLongPress(() => !selection.isActive && selection.begin(word))
  const definition = useWordDefinition(word)

  // Only a falsy result is reported. Nothing is taken out of the list here: the row goes when the
  // caller passes items without this word.
  const remove = async () => {
    if (!(await glossary.removeItem(word))) showToast(sprintf('Operation failed, please try again'))
  }
  const actions = useSwipeActions({ copy: () => void copier.toCopyText(word), delete: () => void remove() })
  return (
    <SwipeRow actions={selection.isActive ? [] : actions} paneShare={0.55}>
      <div {...longPress}>
        <WordRow
          word={word}
          description={definition?.description ?? null}
          leading={
            selection.isActive ? (
              <CheckCircle isChosen={isChosen} />
            ) : (
              <span className={styles.voice}>
                <VoiceButton source={WordVoiceSource.fromText(word)} />
              </span>
            )
          }
          isHighlighted={selection.isActive ? isChosen : undefined}
          onTap={() => (selection.isActive ? selection.toggle(word) : navigateToWordPage(navigator, word))}
        />
      </div>
    </SwipeRow>
  )
}
