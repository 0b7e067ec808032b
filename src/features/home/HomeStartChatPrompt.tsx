import { useState } from 'react'
import { logHandle } from '#/base/log'
import { useService, useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './HomeStartChatPrompt.module.css'

const microphone = 'M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3M6 11a6 6 0 0 0 12 0M12 17v4M9 21h6'

/** Invites to talk with the coach. Who hasn't met the coach yet says first who it shall be. */
export function HomeStartChatPrompt() {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const [isFinding, setFinding] = useState(false)

  const findAddress = async () => {
    const { ChatAgentProvider } = await import('#/model/chat/ChatAgentProvider')
    const agents = services.get(ChatAgentProvider)
    if (!agents.coachChatAgent?.dialogue) await agents.refreshData() // another phone may have met the coach
    const dialogue = agents.coachChatAgent?.dialogue
    return dialogue ? `/coach/chat?id=${dialogue.userId}` : '/coach'
  }
  const startChat = async () => {
    setFinding(true)
    const address = await findAddress().catch((exception) => {
      logHandle(exception, 'The coach is out of reach')
      return '/coach' // which says so, and tries again
    })
    setFinding(false)
    void navigator.navigateTo(address)
  }
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.card}`}
      disabled={isFinding}
      onClick={() => void startChat()}
    >
      <span className={styles.icon}>
        <LineIcon path={microphone} size={40} />
      </span>
      <span className={styles.text}>
        {sprintf("Hi, I'm your AI speaking coach. Start your speaking practice now!")}
      </span>
      <span className={styles.pill}>{isFinding ? <Spinner size={16} /> : sprintf("Let's chat")}</span>
    </button>
  )
}
