import { type ReactNode, useRef, useState } from 'react'
import { useSprintf } from '#/i18n/react'
import type { DictionaryEntry, EntrySection } from '#/model/words/DictionaryEntry'
import { ScrollView, type ScrollViewHandle, TabBar } from '#/ui/list'
import { Spinner } from '#/ui/loading'
import { MeaningSection } from './MeaningSection'
import { RelatedWordsSection } from './RelatedWordsSection'
import { SentencesSection } from './SentencesSection'
import styles from './WordSections.module.css'
import { listSections, sectionNames } from './wordSections'

function draw(entry: DictionaryEntry, section: EntrySection): ReactNode {
  if (section === 'definition') return <MeaningSection entry={entry} />
  if (section === 'relatedWords') return <RelatedWordsSection entry={entry} />
  return <SentencesSection entry={entry} sentences={entry[section]} />
}

/** All that the dictionary has on a word, one below the other, under tabs that lead to each part and follow the scrolling. */
export function WordSections({ entry }: { entry: DictionaryEntry }) {
  const sprintf = useSprintf()
  const view = useRef<ScrollViewHandle>(null)
  const [current, setCurrent] = useState<EntrySection>('definition')
  /** Where a chosen tab leads. The sections on the way there don't count. */
  const goal = useRef<number | null>(null)
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)
  const sections = listSections(entry)

  /** Where each section begins; the last ones can't come up to the top. */
  const measure = ({ element }: ScrollViewHandle) => {
    const [first = 0, ...others] = [...element.querySelectorAll('section')].map((section) => section.offsetTop)
    return [0, ...others.map((top) => Math.min(top - first, element.scrollHeight - element.clientHeight))]
  }
  const choose = (index: number) => {
    setCurrent(sections[index] ?? 'definition')
    if (!view.current) return
    const { element } = view.current
    const top = measure(view.current)[index] ?? 0
    if (goal.current === null && Math.abs(top - element.scrollTop) < 1) return // no scrolling, and no end of it
    goal.current = top
    element.addEventListener('scrollend', arrive, { once: true })
    element.scrollTo({ top, behavior: 'smooth' })
  }
  /** Maybe elsewhere: the learner can take over. */
  const arrive = () => {
    const offset = view.current?.element.scrollTop ?? 0
    const isThere = goal.current === null || Math.abs(goal.current - offset) < 1
    goal.current = null
    if (!isThere) follow(offset)
  }
  const follow = (offset: number) => {
    if (!view.current) return
    if (goal.current !== null) {
      clearTimeout(pause.current)
      // Safari tells the end of the scrolling only since version 26.2.
      if (!('onscrollend' in view.current.element)) pause.current = setTimeout(arrive, 200)
      return
    }
    const index = measure(view.current).findLastIndex((top) => top <= offset + 1)
    setCurrent(sections[index] ?? 'definition')
  }

  return (
    <div className={styles.sections}>
      <TabBar
        tabs={sections.map((section) => sprintf(sectionNames[section]))}
        index={Math.max(0, sections.indexOf(current))}
        onIndexChange={choose}
        layout="start"
        className={styles.tabs}
      />
      <ScrollView ref={view} onScroll={follow} className={styles.content}>
        {sections.map((section) => (
          <section key={section} className={styles.section}>
            <h2 className={styles.title}>
              {sprintf(sectionNames[section])}
              {entry.isTranslating(section) && <Spinner size={14} label={sprintf('Loading...')} />}
            </h2>
            {draw(entry, section)}
          </section>
        ))}
      </ScrollView>
    </div>
  )
}
