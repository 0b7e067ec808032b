import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { SwipeRow } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { WordRow } from '#/views/wordbooks/WordRow'
import { FavoriteWordButton } from '#/views/words/FavoriteWordButton'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { useWordDefinition } from '#/views/words/useWordDefinition'

interface BookWordRowProps {
  item: GlossaryWord
  isSelected: boolean
  /** Shows the definition, and what can be done with the word. */
  isDefined: boolean
  onTap: (item: GlossaryWord) => void
  /** Offers to learn the word anew. */
  onRelearn?: (item: GlossaryWord) => void
}

export function BookWordRow({ item, isSelected, isDefined, onTap, onRelearn }: BookWordRowProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const definition = useWordDefinition(item.word, isDefined)
  const row = (
    <WordRow
      word={item.word}
      description={isDefined ? (definition?.description ?? null) : undefined}
      isHighlighted={isSelected}
      onTap={() => onTap(item)}
      trailing={
        isDefined && (
          <>
            <FavoriteWordButton word={item.word} />
            <IconButton label={sprintf('View Details')} onClick={() => navigateToWordPage(navigator, item.word)}>
              <Icon name="info" size={22} />
            </IconButton>
          </>
        )
      }
    />
  )
  if (!onRelearn) return row
  const action = {
    label: sprintf('Relearn'),
    icon: null, // a row is no higher than its word
    color: 'var(--orange-strong)',
    onTap: () => onRelearn(item),
  }
  return (
    <SwipeRow actions={[action]} paneShare={0.38}>
      {row}
    </SwipeRow>
  )
}
