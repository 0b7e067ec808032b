/*
 * Builds a gallery of the list, loading and paging components, keyed by the title of each example.
 * Examples that need state are small components of their own, and the map at the end wraps them in
 * functions that return an element, so their hooks run when that element is rendered. Data is made
 * up in memory: deleting, sorting and loading more change local state alone, and a timer stands in
 * for the network.
 */
import { type ReactNode, useRef, useState } from 'react'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { EmptyView } from '#/ui/loading/EmptyView'
import { FailedView } from '#/ui/loading/FailedView'
import { GroupPanel, ItemTile, PageViewIndicator } from '#/ui/panel'
import { ControllerAttachedScrollbar } from './ControllerAttachedScrollbar'
import { LoadMore } from './LoadMore'
import { Pager } from './Pager'
import { PinnedHeader } from './PinnedHeader'
import { ScrollView } from './ScrollView'
import { SortableList, SortHandle } from './SortableList'
import { type SwipeAction, SwipeRow } from './SwipeRow'
import styles from './specimens.module.css'
import { TabBar } from './TabBar'
import { FixedWidthUnderlineIndicator } from './TabIndicators'
import { VerticalListView } from './VerticalListView'
import { VirtualList } from './VirtualList'

/**
 * Also serve as React keys in the swipe and sort examples, so no word may occur twice. The long
 * list counts on there being eight of them.
 */
const words = ['apple', 'brave', 'candle', 'drift', 'eager', 'fable', 'gentle', 'harbour']
/**
 * Resolves with undefined, so callers that have to report success add their own `true`.
 */
const wait = (pauseMs: number) => new Promise((done) => setTimeout(done, pauseMs))

/**
 * Copy does nothing here. What Delete does is left to the caller: `SwipeRows` really drops the
 * row, while `ManyWords` passes an empty function and keeps it.
 */
const actions = (onDelete: () => void): readonly SwipeAction[] => [
  { label: 'Copy', icon: <Icon name="copy" />, color: 'var(--brand-strong)', onTap: () => {} },
  { label: 'Delete', icon: <Icon name="list_item_delete" />, color: 'var(--error-strong)', onTap: onDelete },
]

/**
 * Deleting filters the rows of the current render by their word: without "brave", the four become
 * apple, candle, drift. Deleted rows return only when the component is mounted afresh.
 */
function SwipeRows() {
  const [rows, setRows] = useState(words.slice(0, 4))
  return (
    <GroupPanel padding={0}>
      {rows.map((word) => (
        <SwipeRow key={word} paneShare={0.55} actions={actions(() => setRows(rows.filter((row) => row !== word)))}>
          <ItemTile title={word} onTap={() => {}} />
        </SwipeRow>
      ))}
    </GroupPanel>
  )
}

const Place = ({ children }: { children: ReactNode }) => <div className={styles.place}>{children}</div>

/**
 * The rows aren't stored but derived from `count`, so loading more means just raising that number.
 */
function ManyWords() {
  const [count, setCount] = useState(20_000)
  // The words repeat every eight rows, while the number keeps the titles distinct: index 9 gives
  // "brave 10", index 19,999 gives "harbour 20000". The divisor must match the length of `words`.
  // Since the id is the index, rows already there keep their keys when the list grows.
  const items = Array.from({ length: count }, (_, index) => ({ id: index, word: `${words[index % 8]} ${index + 1}` }))
  return (
    <Place>
      <ScrollView onRefresh={() => wait(1000).then(() => true)}>
        <p className={styles.intro}>{'Pull down, or scroll through twenty thousand rows.'}</p>
        <PinnedHeader height={40}>
          <span className={styles.headline}>{'Words'}</span>
        </PinnedHeader>
        <VirtualList items={items} keyOf={(item) => item.id}>
          {(item) => (
            <SwipeRow actions={actions(() => {})}>
              <ItemTile title={item.word} onTap={() => {}} />
            </SwipeRow>
          )}
        </VirtualList>
        <LoadMore
          hasMore={count < 20_100}
          onLoad={async () => {
            // Holds the load open long enough for its waiting state to be seen.
            await wait(800)
            // Goes from 20,000 to 20,050 and then to 20,100, where `hasMore` turns false; so the
            // end of the list can be reached after two loads.
            setCount(count + 50)
            return true
          }}
        />
      </ScrollView>
    </Place>
  )
}

function Messages() {
  // The same ref goes to the scrolling div and to the scrollbar beside it, which is how the
  // scrollbar learns what it belongs to. The div has to scroll by itself, hence its own height and
  // overflow.
  const list = useRef<HTMLDivElement>(null)
  return (
    <Place>
      <ControllerAttachedScrollbar controller={list}>
        <div ref={list} style={{ blockSize: '100%', overflow: 'auto' }}>
          {Array.from({ length: 40 }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines stay where they are
            <p key={index}>{`Message ${index + 1}`}</p>
          ))}
        </div>
      </ControllerAttachedScrollbar>
    </Place>
  )
}

/**
 * One component for both ways of dragging; the handle is drawn only where it is what starts the
 * drag.
 */
function Sortable({ dragBy }: { dragBy: 'holding' | 'handle' }) {
  const [rows, setRows] = useState(words.slice(0, 5))
  return (
    <SortableList
      items={rows}
      keyOf={(row) => row}
      dragBy={dragBy}
      onMove={(from, to) => {
        // `toSpliced` copies, so the array held in state is never changed in place.
        const others = rows.toSpliced(from, 1)
        // `to` counts in the list without the moved row. From 0 to 2, apple is taken out first,
        // leaving brave, candle, drift, eager, and then goes in at 2: brave, candle, apple, drift,
        // eager.
        setRows(others.toSpliced(to, 0, rows[from] ?? ''))
      }}
    >
      {(row) => <ItemTile title={row} background="var(--surface)" trailing={dragBy === 'handle' && <SortHandle />} />}
    </SortableList>
  )
}

function Tabs() {
  const tabs = ['Study Time', 'Check-in Calendar']
  // The one index drives both the bar and the pager, and either may change it, so a tap on a tab
  // and a turned page can't drift apart.
  const [index, setIndex] = useState(0)
  return (
    <Place>
      <TabBar
        tabs={tabs}
        index={index}
        onIndexChange={setIndex}
        indicator={<FixedWidthUnderlineIndicator inset={6} />}
      />
      <Pager tabs={tabs} count={tabs.length} index={index} onIndexChange={setIndex}>
        {(page) => <ItemTile title={tabs[page] ?? ''} />}
      </Pager>
    </Place>
  )
}

function ManyTabs() {
  // Six labels of uneven length, laid out from the start, with no pager below.
  const tabs = ['My', 'Exams', 'School', 'Business', 'Travel', 'Everyday life']
  const [index, setIndex] = useState(0)
  return <TabBar tabs={tabs} layout="start" index={index} onIndexChange={setIndex} />
}

function Examples() {
  const [index, setIndex] = useState(0)
  // One line, a text repeated four times and a very short one: their heights differ, which
  // `isAsHighAsPage` needs to show anything.
  const examples = [
    'An apple a day keeps the doctor away.',
    'The apple never falls far from the tree. '.repeat(4),
    'Apple pie.',
  ]
  return (
    <GroupPanel padding={16}>
      <Pager isAsHighAsPage count={examples.length} index={index} onIndexChange={setIndex}>
        {(page) => (
          <p dir="auto" className={styles.example}>
            {examples[page]}
          </p>
        )}
      </Pager>
      <PageViewIndicator count={examples.length} index={index} />
    </GroupPanel>
  )
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'Rows to swipe': () => <SwipeRows />,
  'Long list with pull to refresh': () => <ManyWords />,
  'Scrollbar of a list': () => <Messages />,
  'Sortable by holding a row': () => <Sortable dragBy="holding" />,
  'Sortable by its handles': () => <Sortable dragBy="handle" />,
  'Tabs with pages': () => <Tabs />,
  'Many tabs': () => <ManyTabs />,
  'Pages of their own height': () => <Examples />,
  'Option rows': () => (
    <VerticalListView
      items={[
        { type: 'text', title: 'Server', value: 'api.tavrino.example', onTap: () => {} },
        { type: 'text', title: 'Log', onTap: () => {} },
        { type: 'text', title: 'Not now', isEnabled: false, onTap: () => {} },
        { type: 'switch', title: 'Test mode', value: true, onTap: () => {} },
      ]}
    />
  ),
  'Empty list': () => <EmptyView />,
  'Empty search': () => (
    <EmptyView isSearch text="No words found" hint="Try the beginning of the word">
      <Button>{'Add the word'}</Button>
    </EmptyView>
  ),
  'Failed list': () => <FailedView onRetry={() => {}} />,
}
