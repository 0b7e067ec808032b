/*
 * Renders the header of a chat, from which the learner moves between topics, starts a new one or
 * deletes what the open one holds. The position comes from the topics store and the emptiness from
 * the conversation, so the buttons follow both as they change. Turning goes straight to the
 * topics, a new topic is left to the caller, and deletion goes through the hook, which asks first.
 */
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ArticleTopics } from '#/model/chat/ArticleTopics'
import type { Conversation } from '#/model/chat/Conversation'
import { Button, IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow, Icon } from '#/ui/icon'
import styles from './TopicBar.module.css'
import { useHistoryDeletion } from './useHistoryDeletion'

interface TopicBarProps {
  topics: ArticleTopics
  /** The one of the open topic. */
  conversation: Conversation
  onNewTopic: () => void
}

/** From one topic to another, to a new one, or away with what was said. */
export function TopicBar({ topics, conversation, onNewTopic }: TopicBarProps) {
  const sprintf = useSprintf()
  const deleteHistory = useHistoryDeletion()
  // Both count from zero: current 1 and last 2 show as 2/3. With last at 0 there is a single
  // topic, so both arrows are disabled and no number appears.
  const { current, last } = useStore(topics, (state) => state)
  // Without messages there is nothing to delete or to leave behind, so both buttons rest on this.
  const isEmpty = useStore(conversation, ({ messages }) => messages.length === 0)
  return (
    <header className={styles.bar}>
      <h2 className={`${CommonStyle.dialogTitleTextStyle} ${styles.title}`}>{sprintf('AI Analysis')}</h2>
      <div className={styles.topics}>
        <IconButton label={sprintf('Previous topic')} disabled={current === 0} onClick={() => topics.turn(-1)}>
          <Arrow isBack />
        </IconButton>
        {last > 0 && <span className={styles.number}>{`${current + 1}/${last + 1}`}</span>}
        <IconButton label={sprintf('Next topic')} disabled={current === last} onClick={() => topics.turn(1)}>
          <Arrow />
        </IconButton>
      </div>
      <Button variant="text" className={styles.newTopic} disabled={isEmpty} onClick={onNewTopic}>
        {sprintf('New Topic')}
      </Button>
      <IconButton
        label={sprintf('Delete chat history')}
        disabled={isEmpty}
        onClick={() => void deleteHistory(conversation)}
      >
        <Icon name="list_item_delete" size={20} />
      </IconButton>
    </header>
  )
}
