import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon, signs } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { useStartChat } from '#/views/chat/useStartChat'
import styles from './HomeStartChatPrompt.module.css'

/** Invites to talk with the coach. Who hasn't met the coach yet says first who it shall be. */
export function HomeStartChatPrompt() {
  const sprintf = useSprintf()
  const { startChat, isFinding } = useStartChat()
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.card}`}
      disabled={isFinding}
      onClick={() => void startChat()}
    >
      <span className={styles.icon}>
        <LineIcon path={signs.microphone} size={40} />
      </span>
      <span className={styles.text}>
        {sprintf("Hi, I'm your AI speaking coach. Start your speaking practice now!")}
      </span>
      <span className={styles.pill}>{isFinding ? <Spinner size={16} /> : sprintf("Let's chat")}</span>
    </button>
  )
}
