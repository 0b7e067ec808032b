import type { ReactNode } from 'react'
import styles from './ControlCard.module.css'
import { GroupPanel, GroupView } from './GroupPanel'

/** A titled card of texts and controls, one below the other. */
export const ControlCard = ({ title, children }: { title: string; children: ReactNode }) => (
  <GroupView title={title}>
    <GroupPanel>
      <div className={styles.card}>{children}</div>
    </GroupPanel>
  </GroupView>
)
