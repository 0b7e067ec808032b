/*
 * Draws the chat's input bar with one of three inputs: a text field, a button to hold, or, where
 * phone mode is offered, a microphone that listens by itself. The choice lives in the chat input
 * settings; the buttons and the switch here change those, and the bar follows. Each input hands
 * its text or recording up to the widget, which calls `onSending` before it passes the message to
 * the conversation. Changing the input unmounts the former one, and for phone mode that is what
 * stops the listening.
 */
import { type KeyboardEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useLatest, useService, useServices, useStore, useStoreByFrame } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ChatInputSettings } from '#/model/chat/ChatInputSettings'
import type { Conversation } from '#/model/chat/Conversation'
import { VoiceActivityRecordingManager } from '#/model/recording/VoiceActivityRecordingManager'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import { ScreenAwake } from '#/platform/ScreenAwake'
import { IconButton, Switch } from '#/ui/controls'
import { Icon, LineIcon, signs } from '#/ui/icon'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { useRecordingNotice, useVoiceRecording } from '#/views/voice/useVoiceRecording'
import { RecordingCard, VoiceRecordingOverlay } from '#/views/voice/VoiceRecordingOverlay'
import styles from './ChatInputWidget.module.css'

interface ChatInputWidgetProps {
  conversation: Pick<Conversation, 'send' | 'sendRecording'>
  /** Of the messages: who begins to write wants to see the newest. */
  list: RefObject<HTMLElement | null>
  /** Right before the learner's next message. */
  onSending?: (what: 'user_message_sent' | 'user_voice_message_sent') => void
  /** Whether the microphone may listen by itself. */
  hasPhoneMode?: boolean
}

/** The bar in which the learner writes, holds a button to speak, or just speaks. */
export function ChatInputWidget({ conversation, list, onSending, hasPhoneMode = false }: ChatInputWidgetProps) {
  const settings = useService(ChatInputSettings)
  const { isVoiceMode, isPhoneMode } = useStore(settings, (state) => state)
  // Holds the value of the last effect, so that phone mode is switched off only when the offer
  // goes from true to false. A chat that never offers it leaves the stored setting alone and shows
  // the button to hold, because `hasPhoneMode` is checked there as well.
  const isOffered = useRef(hasPhoneMode)
  useEffect(() => {
    if (isOffered.current && !hasPhoneMode && settings.state.isPhoneMode) settings.setPhoneMode(false)
    isOffered.current = hasPhoneMode
  }, [hasPhoneMode, settings])

  const sendText = (text: string) => {
    onSending?.('user_message_sent')
    conversation.send(text)
  }
  const sendRecording = (recording: VoiceRecording) => {
    onSending?.('user_voice_message_sent')
    void conversation.sendRecording(recording)
  }
  const phoneSwitch = hasPhoneMode && <PhoneSwitch />
  return (
    <div className={styles.bar}>
      {!isVoiceMode ? (
        <TextInput onTap={() => list.current?.scrollTo({ top: 0 })} onSend={sendText} />
      ) : hasPhoneMode && isPhoneMode ? (
        <PhoneInput onSend={sendRecording}>{phoneSwitch}</PhoneInput>
      ) : (
        <HoldInput onSend={sendRecording}>{phoneSwitch}</HoldInput>
      )}
    </div>
  )
}

/** For so long after a message its button stays, or the second tap of a double tap would turn on the microphone. */
const restMs = 300

/** Enter sends; with Shift it begins a new line. */
function TextInput({ onTap, onSend }: { onTap: () => void; onSend: (text: string) => void }) {
  const sprintf = useSprintf()
  const settings = useService(ChatInputSettings)
  const clock = useService(Clock)
  const [text, setText] = useState('')
  const [isSent, setSent] = useState(false)
  const hasText = text.trim() !== ''
  // Whatever `after` gives back is the effect's cleanup. A second message within the 300 ms
  // doesn't begin the wait anew, since `isSent` is true already and the effect doesn't run again.
  useEffect(() => (isSent ? clock.after(restMs, () => setSent(false)) : undefined), [isSent, clock])

  const send = () => {
    // Enter and the button both come here. Spaces alone count as nothing, and so does the second
    // tap of a double tap, which finds the field emptied.
    if (!hasText) return
    onSend(text.trim())
    setText('')
    setSent(true)
  }
  const sendOnEnter = (event: KeyboardEvent) => {
    // While an input method is composing, as for Chinese or Japanese, Enter confirms the
    // characters and mustn't send half a message.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    // Otherwise the textarea would add a line break to the field.
    event.preventDefault()
    send()
  }
  return (
    <div className={styles.pill}>
      <textarea
        rows={1}
        dir={text ? 'auto' : undefined}
        enterKeyHint="send"
        aria-label={sprintf('Send a message...')}
        placeholder={sprintf('Send a message or hold to talk...')}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onClick={onTap}
        onKeyDown={sendOnEnter}
      />
      {hasText || isSent ? (
        <IconButton label={sprintf('Send')} className={styles.send} onClick={send}>
          <LineIcon path={signs.up} size={20} strokeWidth={2.5} />
        </IconButton>
      ) : (
        <IconButton label={sprintf('Voice input')} onClick={() => settings.change({ isVoiceMode: true })}>
          <LineIcon path={signs.microphone} />
        </IconButton>
      )}
    </div>
  )
}

interface VoiceInputProps {
  onSend: (recording: VoiceRecording) => void
  /** Leads to the other way of speaking. */
  children: ReactNode
}

function HoldInput({ onSend, children }: VoiceInputProps) {
  const sprintf = useSprintf()
  const { recorder, hold } = useVoiceRecording(onSend)
  const status = useStore(recorder, (state) => state.status)
  const texts = { idle: 'Hold to record', recording: 'Release to stop', canceling: 'Release to cancel' } as const
  // The switch and the keyboard button are there only when idle: using one during a recording
  // would unmount the very button that is being held.
  return (
    <>
      <div className={styles.pill} data-status={status}>
        <button type="button" className={styles.hold} {...hold}>
          {sprintf(texts[status])}
        </button>
        {status === 'idle' && (
          <>
            {children}
            <KeyboardButton />
          </>
        )}
      </div>
      <VoiceRecordingOverlay recorder={recorder} />
    </>
  )
}

function PhoneInput({ onSend, children }: VoiceInputProps) {
  const sprintf = useSprintf()
  const recorder = useListening(onSend)
  const { status, level } = useStoreByFrame(recorder, (state) => state)
  // The silence after speech and the sending still count as speaking, so the card stays from the
  // first word until the recording is on its way.
  const isSpeaking = status === 'speechActive' || status === 'settlingSilence' || status === 'finalizing'
  const texts = {
    disabled: 'Phone mode ready',
    idle: 'Phone mode ready',
    listening: 'Phone mode listening',
    speechActive: 'Speaking... release is automatic',
    settlingSilence: 'Finishing after silence...',
    finalizing: 'Sending voice...',
  } as const
  const text = sprintf(texts[status])
  return (
    <>
      <div className={styles.pill} data-status={isSpeaking ? 'recording' : 'idle'}>
        <KeyboardButton />
        <span className={styles.divider} />
        <p className={styles.status}>{text}</p>
        {children}
      </div>
      <RecordingCard isVisible={isSpeaking} level={level} text={text} />
    </>
  )
}

/** Listens for as long as the learner sees the chat. */
function useListening(onSend: (recording: VoiceRecording) => void): VoiceActivityRecordingManager {
  const services = useServices()
  const screen = useService(ScreenAwake)
  const settings = useService(ChatInputSettings)
  // `useIsOnTop` gives a function, used here as the selector, so the component renders again when
  // another page covers the chat or uncovers it.
  const isOnTop = useStore(useService(Navigator), useIsOnTop())
  // The recorder's listener is set once and outlives many renders; through this ref it calls the
  // newest `onSend`, not the one of the first render.
  const send = useLatest(onSend)
  // The initialiser gives the mounted input one recorder to keep. Covering the page stops its
  // listening but doesn't replace it.
  const [recorder] = useState(() => {
    const opened = VoiceActivityRecordingManager.open(services)
    opened.onRecorded((recording) => send.current(recording)) // for good: what was said right before the page closed counts
    return opened
  })
  const notice = useLatest(useRecordingNotice())
  useEffect(() => {
    // Nothing to undo here: when the page was covered, the cleanup of the run before stopped the
    // recorder and let go of the screen.
    if (!isOnTop) return
    const offs = [
      screen.hold(),
      recorder.onProblem((problem) => {
        notice.current(problem)
        // Leaving phone mode has the bar show the button to hold instead; this input unmounts, and
        // its cleanup ends the listening.
        settings.change({ isPhoneMode: false })
      }),
    ]
    // Comes after `onProblem`, so that trouble right at the start is told too.
    recorder.startListening()
    return () => {
      // The reason is read now, not when listening began, because the settings already hold the
      // change that led here. The listeners are taken off only after the stop.
      recorder.stopListening(stopReason(settings))
      for (const off of offs) off()
    }
  }, [isOnTop, recorder, screen, settings, notice])
  return recorder
}

/**
 * Voice mode is asked first: the keyboard button gives `input_mode_changed` even though phone mode
 * is still on. With voice mode on and phone mode off it is `user_disabled`, also after a problem
 * has switched it off. With both on, the page was covered or closed: `dispose`.
 */
const stopReason = ({ state }: ChatInputSettings) =>
  !state.isVoiceMode ? 'input_mode_changed' : !state.isPhoneMode ? 'user_disabled' : 'dispose'

/**
 * Names just `isVoiceMode`; whether the learner speaks by phone mode or by holding is a setting of
 * its own.
 */
function KeyboardButton() {
  const sprintf = useSprintf()
  const settings = useService(ChatInputSettings)
  return (
    <IconButton label={sprintf('Keyboard')} onClick={() => settings.change({ isVoiceMode: false })}>
      <Icon name="chat_input_keyboard" />
    </IconButton>
  )
}

/**
 * The visible word goes when phone mode is on; the `aria-label` keeps the switch's name for screen
 * readers in both states.
 */
function PhoneSwitch() {
  const sprintf = useSprintf()
  const settings = useService(ChatInputSettings)
  const isPhoneMode = useStore(settings, (state) => state.isPhoneMode)
  return (
    <label className={styles.phone}>
      {!isPhoneMode && sprintf('Phone')}
      <Switch
        aria-label={sprintf('Phone')}
        checked={isPhoneMode}
        onChange={(isWanted) => settings.setPhoneMode(isWanted)}
      />
    </label>
  )
}
