import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { WordCollections } from '#/model/books/WordCollections'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { CheckCircle, IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { ScrollView, type Selection, VirtualList } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { useSay } from '#/views/voice/useSay'
import { useVoicePlayState } from '#/views/voice/VoiceButton'
import { WordRow } from '#/views/wordbooks/WordRow'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { useWordDefinition } from '#/views/words/useWordDefinition'
import styles from './ArticleKnowledge.module.css'

interface ArticleKnowledgeWordsProps {
  status: 'loading' | 'ready' | 'failed'
  words: readonly GlossaryWord[]
  selection: Selection
  onRetry: () => void
}

/** The words of the collection in use that an article has. */
export function ArticleKnowledgeWords({ status, words, selection, onRetry }: ArticleKnowledgeWordsProps) {
  const sprintf = useSprintf()
  const book = useStore(useService(WordCollections), (state) => state.current)
  return (
    <ScrollView>
      <StatusView status={status} onRetry={onRetry}>
        <div className={styles.head}>
          <bdi className={styles.book}>{getBookDisplayName(book, sprintf) || sprintf('title.Words')}</bdi>
          <span className={styles.count}>{sprintf('Matched: %s', words.length)}</span>
        </div>
        {words.length === 0 ? (
          <EmptyView
            text={sprintf('No words in current glossary book')}
            hint={sprintf('Long press word to lookup; tap favorite to add')}
          />
        ) : (
          <VirtualList items={words} keyOf={({ word }) => word}>
            {({ word }) => <WordItem word={word} selection={selection} />}
          </VirtualList>
        )}
        <div className={styles.end} />
      </StatusView>
    </ScrollView>
  )
}

/** A tap says the word. */
function WordItem({ word, selection }: { word: string; selection: Selection }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const say = useSay()
  const definition = useWordDefinition(word)
  const source = WordVoiceSource.fromText(word)
  const isHeard = useVoicePlayState(source.key) !== 'prepared'
  const isChosen = selection.isActive && selection.has(word)
  return (
    <div className={styles.word} data-heard={(!selection.isActive && isHeard) || undefined}>
      <WordRow
        word={word}
        description={definition?.description ?? null}
        leading={selection.isActive && <CheckCircle isChosen={isChosen} />}
        isHighlighted={selection.isActive ? isChosen : undefined}
        trailing={
          !selection.isActive && (
            <IconButton
              label={sprintf('Dictionary')}
              className={styles.lookUp}
              onClick={() => navigateToWordPage(navigator, word)}
            >
              <Icon name="searchWord" size={20} />
            </IconButton>
          )
        }
        onTap={() => (selection.isActive ? selection.toggle(word) : void say(source))}
      />
    </div>
  )
}
