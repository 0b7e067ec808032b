import { useLayoutEffect, useRef } from 'react'
import { useStore } from '#/base/react'
import type { Store } from '#/base/Store'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon } from '#/ui/icon'
import { ScrollView, VirtualList, type VirtualListHandle } from '#/ui/list'
import styles from './PlaylistDialog.module.css'

interface PlaylistDialogProps {
  player: Store<{ readonly index: number }>
  /** Words or sentences, all of them. */
  texts: readonly string[]
  onSelect: (index: number) => void
  isNumbered?: boolean
}

/** All that the player reads, of which the one that is heard stands out. */
export function PlaylistDialog({ player, texts, onSelect, isNumbered = false }: PlaylistDialogProps) {
  const current = useStore(player, (state) => state.index)
  const list = useRef<VirtualListHandle>(null)
  const first = useRef(current)
  useLayoutEffect(() => {
    list.current?.scrollToIndex(first.current, { align: 'center' })
  }, [])
  return (
    <ScrollView>
      <VirtualList ref={list} items={texts.map((text, index) => ({ text, index }))} keyOf={({ index }) => index}>
        {({ text, index }) => (
          <button
            type="button"
            lang="en"
            className={`${CommonStyle.pressable} ${styles.item}`}
            aria-current={index === current}
            onClick={() => onSelect(index)}
          >
            <span className={styles.mark}>
              {index === current ? <AssetIcon name="ic_voice_play_color" size={18} /> : isNumbered && index + 1}
            </span>
            <bdi className={CommonStyle.clamped}>{text}</bdi>
          </button>
        )}
      </VirtualList>
    </ScrollView>
  )
}
