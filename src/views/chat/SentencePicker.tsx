import { useLayoutEffect, useRef } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import { ScrollView, VirtualList, type VirtualListHandle } from '#/ui/list'
import type { AnalysedSentence } from '#/views/sentences/useSentenceAnalysis'
import styles from './SentencePicker.module.css'

interface SentencePickerProps {
  sentences: NonNullable<AnalysedSentence['sentences']>
  /** Where the list begins. */
  firstIndex: number
  onPick: (sentence: string) => void
}

/** All sentences of an article, to choose one from. */
export function SentencePicker({ sentences, firstIndex, onPick }: SentencePickerProps) {
  const list = useRef<VirtualListHandle>(null)
  const first = useRef(firstIndex)
  useLayoutEffect(() => {
    list.current?.scrollToIndex(first.current, { align: 'center' })
  }, [])
  return (
    <ScrollView>
      <VirtualList ref={list} items={sentences.map((item, index) => ({ ...item, index }))} keyOf={({ index }) => index}>
        {({ sentence, translation, index }) => (
          <button
            type="button"
            className={`${CommonStyle.pressable} ${styles.item}`}
            aria-current={index === firstIndex}
            onClick={() => onPick(sentence)}
          >
            <span lang="en" dir="ltr">
              {sentence}
            </span>
            {translation && <small dir="auto">{translation}</small>}
          </button>
        )}
      </VirtualList>
    </ScrollView>
  )
}
