/*
 * Shows the words as a virtual list of buttons, marks the one at the player's index and reports a
 * tap by its place. It doesn't move the player itself.
 */
import { useLayoutEffect, useRef } from 'react'
import { useStore } from '#/base/react'
import type { GlossaryPlayerHandler } from '#/model/wordplayer/GlossaryPlayerHandler'
import { AssetIcon } from '#/ui/icon'
import { ScrollView, VirtualList, type VirtualListHandle } from '#/ui/list'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './PlaylistDialog.module.css'

interface PlaylistDialogProps {
  player: GlossaryPlayerHandler
  /**
   * Has to be in the player's order, as places in it are compared with the player's index.
   */
  words: readonly string[]
  onSelect: (index: number) => void
}

/** All words of the player, of which the one that is read stands out. */
export function PlaylistDialog({ player, words, onSelect }: PlaylistDialogProps) {
  const current = useStore(player, (state) => state.index)
  const list = useRef<VirtualListHandle>(null)
  // Keeps the index of the first render. The list is centred on it once, before it is painted, and
  // doesn't jump under the learner's finger when the player goes on.
  const first = useRef(current)
  useLayoutEffect(() => {
    list.current?.scrollToIndex(first.current, { align: 'center' })
  }, [])
  // Items are keyed by place, since a word may occur twice.
  return (
    <ScrollView>
      <VirtualList ref={list} items={words.map((word, index) => ({ word, index }))} keyOf={({ index }) => index}>
        {({ word, index }) => (
          <button
            type="button"
            lang="en"
            className={`${CommonStyle.pressable} ${styles.word}`}
            aria-current={index === current}
            onClick={() => onSelect(index)}
          >
            <span className={styles.mark}>
              {index === current && <AssetIcon name="ic_voice_play_color" size={18} />}
            </span>
            <bdi>{word}</bdi>
          </button>
        )}
      </VirtualList>
    </ScrollView>
  )
}
