/*
 * Turns the words of a collection into one flat array of rows for a virtual list, either plain
 * words or day headings followed by the words of the days that are open. The grouping is derived
 * from the items, while the set of open days is the list's own state, changed by tapping a
 * heading. Headings and words share the array and are told apart by whether a row has a "day"
 * field.
 */
import { useMemo, useState, useSyncExternalStore } from 'react'
import { Clock } from '#/base/Clock'
import { startOfDay } from '#/base/dates/calendar'
import { formatDate } from '#/base/dates/formatDate'
import { getEasyTimeByDateStr } from '#/base/dates/friendlyTime'
import { useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { Device } from '#/platform/Device'
import { Button } from '#/ui/controls'
import { AssetIcon, Icon } from '#/ui/icon'
import type { Selection } from '#/ui/list'
import { EmptyCard, VirtualList } from '#/ui/list'
import { GlossaryWordItem } from './GlossaryWordItem'
import styles from './GlossaryWordList.module.css'
import { groupGlossaryWordsByDay, sortNewestFirst, type WordsOfDay } from './groupGlossaryWordsByDay'

interface GlossaryWordListProps {
  items: readonly GlossaryWord[]
  groupByTime: boolean
  selection: Selection
  onImport: () => void
}

/** The words of a collection, by the day on which each was added or all together, the newest first. */
export function GlossaryWordList({ items, groupByTime, selection, onImport }: GlossaryWordListProps) {
  const groups = useMemo(() => (groupByTime ? groupGlossaryWordsByDay(items) : []), [items, groupByTime])
  // Undefined means that no day was opened or closed yet. An empty set means that the learner has
  // closed them all.
  const [openDays, setOpenDays] = useState<ReadonlySet<number>>()
  const [newest] = groups
  // Opens the first group by setting state during the render, which React follows with another
  // render at once. The check on openDays makes this happen a single time: an empty set is truthy,
  // so closing every day does not open one again. Without grouping there are no groups, and the
  // default waits until there are.
  if (!openDays && newest) setOpenDays(new Set([newest.day]))

  const rows = useMemo(() => {
    if (!groupByTime) return sortNewestFirst(items)
    // With two days of 3 and 2 words and only the first open, this gives 5 rows: a heading, its 3
    // words and the second heading.
    return groups.flatMap((group) => [group, ...(openDays?.has(group.day) ? group.words : [])])
  }, [items, groupByTime, groups, openDays])

  const toggleDay = (day: number) => {
    const others = new Set(openDays)
    // delete returns false when the day was not in the set, which is the case where it has to be
    // added. The copy matters, as React compares sets by identity.
    if (!others.delete(day)) others.add(day)
    setOpenDays(others)
  }
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (items.length === 0) return <NoWords onImport={onImport} />
  return (
    <VirtualList items={rows} keyOf={(row) => ('day' in row ? row.day : row.word)}>
      {(row) =>
        'day' in row ? (
          <GroupHeader group={row} isOpen={openDays?.has(row.day) ?? false} onTap={() => toggleDay(row.day)} />
        ) : (
          <GlossaryWordItem item={row} selection={selection} />
        )
      }
    </VirtualList>
  )
}

interface GroupHeaderProps {
  group: WordsOfDay
  isOpen: boolean
  onTap: () => void
}

function GroupHeader({ group, isOpen, onTap }: GroupHeaderProps) {
  // The snapshot below is the start of the day rather than the time itself. It stays equal between
  // calls on the same day, as useSyncExternalStore requires, and changes once the date does, so
  // that the heading is worded anew.
  const clock = useService(Clock)
  // The learner may come back on another day.
  const nowMs = useSyncExternalStore(useService(Device).onState, () => startOfDay(clock.now()))
  const localeCode = useStore(useService(AppLocalizations), (state) => state.localeCode)
  const day = getEasyTimeByDateStr(formatDate(new Date(group.day), 'yyyy-MM-dd'), { nowMs, localeCode })
  return (
    <button type="button" className={styles.day} aria-expanded={isOpen} onClick={onTap}>
      <span>{`${day} (${group.words.length})`}</span>
      <Icon name="arrow_right" size={12} className={styles.chevron} />
    </button>
  )
}

function NoWords({ onImport }: { onImport: () => void }) {
  const sprintf = useSprintf()
  return (
    <EmptyCard
      icon={<AssetIcon name="ic_tab_glossary" size={28} tint="currentColor" />}
      title={sprintf('No Words Yet')}
      text={sprintf('Favorite or Import Words')}
    >
      <Button begins onClick={onImport}>
        <Icon name="add" size={18} />
        {sprintf('Import Words')}
      </Button>
    </EmptyCard>
  )
}
