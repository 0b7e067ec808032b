import { type KeyboardEvent, useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/style'
import styles from './ChatInputWidget.module.css'

interface ChatInputWidgetProps {
  onSendText: (text: string) => void
}

/** The bar in which the learner writes. Enter sends; with Shift it begins a new line. */
export function ChatInputWidget({ onSendText }: ChatInputWidgetProps) {
  const sprintf = useSprintf()
  const [text, setText] = useState('')
  const hasText = text.trim() !== ''

  const send = () => {
    if (!hasText) return
    onSendText(text.trim())
    setText('')
  }
  const sendOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    send()
  }
  return (
    <div className={styles.bar}>
      <div className={styles.pill}>
        <textarea
          rows={1}
          dir={text ? 'auto' : undefined}
          enterKeyHint="send"
          aria-label={sprintf('Send a message...')}
          placeholder={sprintf('Send a message...')}
          value={text}
          onChange={({ target }) => setText(target.value)}
          onKeyDown={sendOnEnter}
        />
        <IconButton label={sprintf('Send')} className={styles.send} disabled={!hasText} onClick={send}>
          <svg width="20" height="20" viewBox="0 0 24 24" aria-hidden="true">
            <path d="M12 19V5m-6 6 6-6 6 6" />
          </svg>
        </IconButton>
      </div>
    </div>
  )
}
