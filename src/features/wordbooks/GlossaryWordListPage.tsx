/*
 * Shows a book's words in tabs, one for each learning status, one for all, and in front the words
 * of the day if some are left. One store of grouped words, created with the page, feeds the tabs,
 * the pager, the search sheet and the action bar. The current group is kept by name, and its
 * position among the shown tabs is worked out from that. Searching runs in a sheet that resolves
 * to a word, after which the page turns to a fitting tab, selects the word there and tells that
 * list to scroll to it.
 */
import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import type { UserGlossaryBook } from '#/model/books/UserGlossaryBookRepository'
import { LearningDay } from '#/model/learning/LearningDay'
import { learningStatuses, type TaskType, taskNames } from '#/model/learning/LearningStatus'
import { type WordGroup, WordsByStatus, wordGroups } from '#/model/learning/WordsByStatus'
import { GlossaryWord } from '#/model/words/GlossaryWord'
import { IconButton } from '#/ui/controls'
import { AssetIcon, EyeIcon } from '#/ui/icon'
import { Pager, TabBar } from '#/ui/list'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Sheets } from '#/ui/sheet'
import { BookWordAssessmentEntry } from '#/views/assessment/BookWordAssessmentEntry'
import styles from './GlossaryWordListPage.module.css'
import { GlossaryWordSearchPage } from './GlossaryWordSearchPage'
import { WordActions } from './WordActions'
import { WordListView } from './WordListView'

export interface GlossaryWordListParams {
  readonly book: UserGlossaryBook
  /** Which words of the day are shown first. */
  readonly task: TaskType
}

/**
 * The tab to begin with when no words of the day are left, by the task the page was opened for.
 */
const statusOf = { learn: 'unseen', review: 'reviewing' } as const

/**
 * The cast widens the tuple's element type, as includes would otherwise refuse a plain string.
 */
const isGroup = (name: string): name is WordGroup => (wordGroups as readonly string[]).includes(name)

/** The words of the day, and those of the book by how far the learner is with them. */
export function GlossaryWordListPage({ book, task }: GlossaryWordListParams) {
  const sprintf = useSprintf()
  const services = useServices()
  const sheets = useService(Sheets)
  const learning = useService(LearningDay)
  // The initialiser runs when the page mounts, so the words of the day are fixed from then on. The
  // day tab therefore does not vanish while the learner works through it.
  const [wordsOfDay] = useState(() => learning.getWordsLeft(task))
  const [words] = useState(() => WordsByStatus.open(services, book, wordsOfDay))
  const status = useStore(words, (state) => state.status)
  const groups = useStore(words, (state) => state.groups)
  // With no words left, the task "review" opens on "reviewing" and "learn" on "unseen", since
  // there is no day tab to show.
  const [group, setGroup] = useState<WordGroup>(wordsOfDay.length > 0 ? 'day' : statusOf[task])
  // Kept by group, so that showing definitions in one tab leaves the others as they are.
  const [defined, setDefined] = useState<Partial<Record<WordGroup, boolean>>>({})
  /** The chosen word of each list. */
  const [selected, setSelected] = useState<Partial<Record<WordGroup, string>>>({})
  /** A word that was found by searching, to which its list scrolls: each time it is found anew. */
  const [found, setFound] = useState<{ readonly group: WordGroup; readonly word: string }>()
  useEffect(() => void words.load(), [words])

  const isEmpty = groups[group].length === 0
  const isDefined = defined[group] ?? false
  const search = async () => {
    const word = await sheets.showCustomModalBottomSheet<GlossaryWord>(
      (sheet) => (
        <GlossaryWordSearchPage words={words} group={group} onCancel={() => sheet.close()} onChoose={sheet.close} />
      ),
      { label: sprintf('Search words'), fixedHeight: 'calc(100dvh - 92px)' },
    )
    // Closing the sheet without a choice ends here, with tab and selection unchanged.
    if (!word) return
    const name = GlossaryWord.getLearningStatus(word)
    // The search covers the whole book, so the word may be missing from the current tab. Coming
    // from "all", the page stays there. Otherwise it turns to the tab of the word's status, or to
    // "all" if that status has no tab.
    const target = group === 'all' || !isGroup(name) ? 'all' : name
    setGroup(target)
    // Spreading false adds nothing: when the tab changes, earlier choices are dropped, and when it
    // stays the same, those of the other tabs are kept.
    setSelected({ ...(target === group && selected), [target]: word.word })
    setFound({ group: target, word: word.word })
  }

  // The order of this array is what the indexes of the tab bar and the pager refer to. Names,
  // pages and turnTo all have to read from it.
  const shown: readonly WordGroup[] = wordsOfDay.length > 0 ? ['day', ...wordGroups] : wordGroups
  const names = { ...learningStatuses, all: 'All', day: taskNames[task] } as const
  const tabs = shown.map((name) => sprintf(names[name]))
  const index = shown.indexOf(group)
  // An index outside the array falls back to "all", which also satisfies the type of an indexed
  // read.
  const turnTo = (next: number) => setGroup(shown[next] ?? 'all')
  // The search and definition buttons and the action bar follow the current group: when it is
  // empty, the buttons are disabled and the bar is absent. The assessment entry counts done and
  // familiar words together, so 12 and 3 give 15, and its completion loads the groups again.
  return (
    <BasePage
      title={getBookDisplayName(book, sprintf) || sprintf('title.Words')}
      leading={<BackIconPanel />}
      actions={
        <>
          <IconButton label={sprintf('Search')} disabled={isEmpty} onClick={() => void search()}>
            <AssetIcon name="ic_search" />
          </IconButton>
          <IconButton
            label={sprintf('Show Definitions')}
            aria-pressed={isDefined}
            disabled={isEmpty}
            onClick={() => setDefined({ ...defined, [group]: !isDefined })}
          >
            <EyeIcon isCrossed={isDefined} />
          </IconButton>
        </>
      }
    >
      <div className={styles.page}>
        <TabBar
          tabs={tabs}
          index={index}
          onIndexChange={(next) => {
            // Changing tabs through the bar clears the chosen words. The pager calls turnTo alone
            // and so leaves them chosen.
            setSelected({})
            turnTo(next)
          }}
          className={styles.tabs}
        />
        <div className={styles.lists}>
          <StatusView status={status} onRetry={() => void words.load()}>
            <Pager tabs={tabs} count={tabs.length} index={index} onIndexChange={turnTo}>
              {(page) => {
                const name = shown[page] ?? 'all'
                return (
                  <WordListView
                    words={words}
                    group={name}
                    isDefined={defined[name] ?? false}
                    isCurrent={name === group}
                    selected={selected[name]}
                    onSelect={(word) => setSelected({ ...selected, [name]: word })}
                    found={name === found?.group ? found : undefined}
                  />
                )
              }}
            </Pager>
          </StatusView>
        </div>
        {!isEmpty && (
          <WordActions words={groups[group]}>
            <BookWordAssessmentEntry
              bookId={book.id}
              layout="toolbar"
              masteredCount={groups.done.length + groups.familiar.length}
              onCompleted={() => void words.load()}
            />
          </WordActions>
        )}
      </div>
    </BasePage>
  )
}
