import { memo, type ReactNode } from 'react'
import { Clock } from '#/base/Clock'
import { getChatTimeStr } from '#/base/dates/friendlyTime'
import { useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { prepareTextForRendering } from '#/model/chat/prepareTextForRendering'
import CommonStyle from '#/ui/controls/common.module.css'
import { useLongPress } from '#/ui/gesture'
import { Icon } from '#/ui/icon'
import { HiddenButton } from '#/ui/list'
import { Spinner } from '#/ui/loading'
import styles from './ChatMessageItem.module.css'
import { CoachMarkdown } from './CoachMarkdown'
import { LoadingDots } from './LoadingDots'
import { Film, Picture, Recording } from './MediaContent'

interface ChatMessageItemProps {
  message: MessageInfo
  /** Whether the learner wrote it. */
  isOwn: boolean
  /** Whether the other one is an agent, whose replies hold sentences and words to tap. */
  isCoach: boolean
  /** Opens what can be done with it, at a height of the screen. */
  onMenu: (message: MessageInfo, top: number) => void
  /** For a message that nobody took or answered. */
  onSendAgain: (message: MessageInfo) => void
}

/** One message, with what became of it. */
export const ChatMessageItem = memo((item: ChatMessageItemProps) => {
  const { message, isOwn } = item
  if (message.messageType === 'event') return <li className={styles.event}>{MessageInfo.getText(message)}</li>
  const isGrowing = !isOwn && MessageInfo.isActiveStream(message)
  const text = prepareTextForRendering(MessageInfo.getText(message), isGrowing)
  const isBlank = message.messageType === 'text' && !text.trim()
  if (isBlank && !isGrowing) return null
  return (
    <li className={styles.item} data-own={isOwn || undefined}>
      <div className={styles.row}>
        <div className={styles.bubble}>{isBlank ? <LoadingDots /> : drawContent(item, text)}</div>
        <div className={styles.mark}>{!isBlank && <StatusMark {...item} />}</div>
      </div>
      {message.id && !MessageInfo.isActiveStream(message) && <SendTime text={message.sendTimeStr} />}
    </li>
  )
})

function drawContent({ message, isOwn, isCoach, onMenu }: ChatMessageItemProps, text: string): ReactNode {
  switch (message.messageType) {
    case 'text':
      return (
        <Pressable onMenu={(top) => onMenu(message, top)}>
          <CoachMarkdown text={text} isCoach={isCoach && !isOwn} />
        </Pressable>
      )
    case 'photo':
      return <Picture message={message} />
    case 'video':
      return <Film message={message} />
    case 'voice':
      return <Recording message={message} isOwn={isOwn} />
    default:
      return <Unsupported />
  }
}

/** A finger that rests on it opens the menu. */
function Pressable({ onMenu, children }: { onMenu: (top: number) => void; children: ReactNode }) {
  const sprintf = useSprintf()
  const press = useLongPress((_, y) => onMenu(y))
  return (
    <div className={styles.pressable} {...press}>
      {children}
      <HiddenButton onClick={({ currentTarget }) => onMenu(currentTarget.getBoundingClientRect().top)}>
        {sprintf('More')}
      </HiddenButton>
    </div>
  )
}

function StatusMark({ message, isOwn, onSendAgain }: ChatMessageItemProps) {
  const sprintf = useSprintf()
  const { messageStatus } = message
  const isOnItsWay = isOwn
    ? messageStatus === 'send_draft' || messageStatus === 'send_going'
    : MessageInfo.isActiveStream(message)
  if (isOnItsWay) return <Spinner size={14} label={sprintf('Loading...')} />
  if (!isOwn || messageStatus !== 'send_failed') return null
  return (
    <button
      type="button"
      className={`${CommonStyle.touchTarget} ${styles.failed}`}
      aria-label={sprintf('Send again')}
      onClick={() => onSendAgain(message)}
    >
      <Icon name="iconMessageStatusError" size={20} />
    </button>
  )
}

function SendTime({ text }: { text: string }) {
  const clock = useService(Clock)
  const localeCode = useStore(useService(AppLocalizations), (state) => state.localeCode)
  return <time className={styles.time}>{getChatTimeStr(text, { nowMs: clock.now(), localeCode })}</time>
}

function Unsupported() {
  const sprintf = useSprintf()
  return <p className={styles.unsupported}>{sprintf('This message type is not currently supported.')}</p>
}
