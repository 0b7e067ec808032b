import { useRef } from 'react'
import { ScrollView, type ScrollViewHandle } from '#/ui/list'
import { ControllerAttachedScrollbar } from './ControllerAttachedScrollbar'
import styles from './specimens.module.css'

function Messages() {
  const list = useRef<ScrollViewHandle>(null)
  return (
    <div className={styles.place}>
      <ControllerAttachedScrollbar controller={list}>
        <ScrollView ref={list}>
          {Array.from({ length: 40 }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines stay where they are
            <p key={index}>{`Message ${index + 1}`}</p>
          ))}
        </ScrollView>
      </ControllerAttachedScrollbar>
    </div>
  )
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'Scrollbar of a list': Messages,
}
