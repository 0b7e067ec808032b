/*
 * Filters the words of a book while the learner types and hands the tapped one to the caller. The
 * list of words comes from the shared store, and the typed text is the only state; keyword and
 * results are computed from it on each render. Closing the surrounding sheet is left to the two
 * callbacks.
 */
import { useState } from 'react'
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordGroup, WordsByStatus } from '#/model/learning/WordsByStatus'
import { GlossaryWord } from '#/model/words/GlossaryWord'
import { Button } from '#/ui/controls'
import { ScrollView, VirtualList } from '#/ui/list'
import { SearchInput } from '#/views/search/SearchInput'
import { WordRow } from '#/views/wordbooks/WordRow'
import { WordStatusBadge } from '#/views/wordbooks/WordStatusBadge'
import { useWordDefinition } from '#/views/words/useWordDefinition'
import styles from './GlossaryWordSearchPage.module.css'

interface GlossaryWordSearchPageProps {
  words: WordsByStatus
  /** Where the learner comes from: words of other groups say to which they belong. */
  group: WordGroup
  onCancel: () => void
  onChoose: (word: GlossaryWord) => void
}

/** Finds the words of a book by a part of their spelling. */
export function GlossaryWordSearchPage({ words, group, onCancel, onChoose }: GlossaryWordSearchPageProps) {
  const sprintf = useSprintf()
  const all = useStore(words, ({ groups }) => groups.all)
  const [text, setText] = useState('')
  // Spaces at the ends and letter case do not count: " App " becomes "app" and finds both "apple"
  // and "Grapple".
  const keyword = text.trim().toLowerCase()
  // An empty string is part of every word, so without this case the whole book would be listed
  // before anything is typed.
  const results = keyword === '' ? [] : all.filter(({ word }) => word.toLowerCase().includes(keyword))
  // The keyword is the key of the scroll view, so a new keyword mounts it afresh and the results
  // begin at the top. A trailing space leaves the keyword, and with it the position, as it was.
  return (
    <div className={styles.search}>
      <search className={styles.bar}>
        <SearchInput value={text} onChange={setText} hintText={sprintf('Search')} takesFocus />
        <Button variant="text" onClick={onCancel}>
          {sprintf('Cancel')}
        </Button>
      </search>
      <ScrollView key={keyword} className={styles.results}>
        <VirtualList items={results} keyOf={({ id, word }) => id || word}>
          {(item) => <FoundWord item={item} group={group} onTap={() => onChoose(item)} />}
        </VirtualList>
      </ScrollView>
    </div>
  )
}

function FoundWord({ item, group, onTap }: { item: GlossaryWord; group: WordGroup; onTap: () => void }) {
  const definition = useWordDefinition(item.word)
  const status = GlossaryWord.getLearningStatus(item)
  // Coming from "reviewing", a done word gets a badge and a reviewing one does not. Coming from
  // "all", no word gets one.
  return (
    <WordRow
      word={item.word}
      description={definition?.description ?? null}
      badge={group !== 'all' && status !== group && <WordStatusBadge status={status} />}
      onTap={onTap}
    />
  )
}
