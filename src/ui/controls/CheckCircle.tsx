import styles from './CheckCircle.module.css'
import { Mark } from './Mark'

/** Whether an item of a list is chosen. The item itself is what is tapped. */
export const CheckCircle = ({ isChosen }: { isChosen: boolean }) => (
  <span className={styles.circle} data-chosen={isChosen || undefined}>
    {isChosen && <Mark shape="check" size={16} />}
  </span>
)
