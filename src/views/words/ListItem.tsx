import type { Word } from '#/model/words/Word'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, type IconName } from '#/ui/icon'
import { Definition } from './Definition'
import styles from './ListItem.module.css'

interface ListItemProps {
  word: Word
  icon?: IconName
  onTap: (word: Word) => void
}

/** A word with its meaning, which is all that most learners came for. */
export function ListItem({ word, icon, onTap }: ListItemProps) {
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.item}`}
      onClick={({ currentTarget }) => {
        // Puts the keyboard away, also for when the learner comes back.
        currentTarget.focus({ preventScroll: true })
        onTap(word)
      }}
    >
      {icon && <Icon name={icon} size={16} className={styles.icon} />}
      <span className={styles.text}>
        <span className={styles.name}>
          <bdi lang="en">{word.name}</bdi>
        </span>
        {word.description && <Definition text={word.description} />}
      </span>
    </button>
  )
}

/** A word that the learner has looked up before. */
export const HistoryItem = (item: ListItemProps) => <ListItem icon="history" {...item} />
