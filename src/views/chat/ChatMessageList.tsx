import { type ReactNode, type RefObject, useCallback, useEffect, useRef } from 'react'
import { useService, useStoreByFrame } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Conversation } from '#/model/chat/Conversation'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { useDeletionQuestion } from '#/ui/dialog'
import { ControllerAttachedScrollbar, LoadMore } from '#/ui/list'
import { StatusView } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import { ChatMessageItem } from './ChatMessageItem'
import styles from './ChatMessageList.module.css'
import { LoadingDots } from './LoadingDots'
import { useMessageMenu } from './useMessageMenu'

interface ChatMessageListProps {
  /** What scrolls; its start is the newest message. */
  ref: RefObject<HTMLDivElement | null>
  conversation: Conversation
  isCoach: boolean
  /** Stands after the last message. */
  children?: ReactNode
}

/** What was said, the newest below. It stays at its lower end while a reply grows, unless the learner has scrolled up. */
export function ChatMessageList({ ref, conversation, isCoach, children }: ChatMessageListProps) {
  const { other } = conversation.dialogue
  const { status, messages, isAwaiting, hasMore } = useStoreByFrame(conversation, (state) => state)
  const deleteMessage = useDeletion(conversation)
  const openMenu = useMessageMenu(other, deleteMessage)
  const menu = useRef(openMenu)
  menu.current = openMenu
  const showMenu = useCallback((message: MessageInfo, top: number) => void menu.current(message, top), [])
  const sendAgain = useCallback((message: MessageInfo) => conversation.sendAgain(message), [conversation])

  const question = messages.find(({ fromUserId }) => fromUserId !== other)?.clientId
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever asks something wants to see the answer
  useEffect(() => void ref.current?.scrollTo({ top: 0 }), [question])

  return (
    <StatusView status={status} onRetry={() => void conversation.refresh()}>
      <ControllerAttachedScrollbar controller={ref}>
        <div ref={ref} className={styles.scroller}>
          <div role="log" className={styles.content}>
            {hasMore && <LoadMore hasMore onLoad={() => conversation.loadMore()} />}
            <ol>
              {messages.toReversed().map((message) => (
                <ChatMessageItem
                  key={MessageInfo.keyOf(message)}
                  message={message}
                  isOwn={message.fromUserId !== other}
                  isCoach={isCoach}
                  onMenu={showMenu}
                  onSendAgain={sendAgain}
                />
              ))}
            </ol>
            {isAwaiting && (
              <div className={styles.awaiting}>
                <LoadingDots />
              </div>
            )}
            {children}
          </div>
        </div>
      </ControllerAttachedScrollbar>
    </StatusView>
  )
}

function useDeletion(conversation: Conversation) {
  const sprintf = useSprintf()
  const confirmDeletion = useDeletionQuestion()
  const { showToast } = useService(Toasts)
  return async (message: MessageInfo) => {
    const isConfirmed = await confirmDeletion(sprintf('Are you sure you want to delete this message?'))
    if (isConfirmed && !(await conversation.remove(message))) showToast(sprintf('Operation failed, please try again'))
  }
}
