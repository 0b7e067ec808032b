import { type CSSProperties, useState } from 'react'
import { isJsonObject } from '#/base/json'
import { useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { isRTL } from '#/i18n/languages'
import { useSprintf } from '#/i18n/react'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { Icon, LineIcon, signs } from '#/ui/icon'
import { AudioAnimationWidget } from '#/ui/motion'
import { Navigator } from '#/ui/navigator'
import { showPhoto } from '#/ui/photo'
import { Toasts } from '#/ui/toast'
import { showVideo } from '#/views/video/VideoViewer'
import { useVoicePlayState } from '#/views/voice/VoiceButton'
import styles from './MediaContent.module.css'

interface MediaProps {
  message: MessageInfo
}

/** Where a picture, a film or a recording lies; nothing when the message doesn't say. */
function addressOf({ content }: MessageInfo): string | undefined {
  if (!isJsonObject(content)) return undefined
  const [first] = Array.isArray(content.medias) ? content.medias : [content]
  return isJsonObject(first) && typeof first.url === 'string' ? first.url : undefined
}

export function Picture({ message }: MediaProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const source = addressOf(message)
  const label = sprintf('Picture')
  const [hasFailed, setFailed] = useState(false)
  if (!source) return <Icon name="iconPicture" size={45} label={label} />
  if (hasFailed) return <Icon name="iconPictureError" size={35} label={label} />
  return (
    <button type="button" className={styles.picture} onClick={() => void showPhoto(navigator, { source, label })}>
      <img src={source} alt={label} onError={() => setFailed(true)} />
    </button>
  )
}

export function Film({ message }: MediaProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const source = addressOf(message)
  return (
    <button
      type="button"
      className={styles.film}
      aria-label={sprintf('Play')}
      disabled={!source}
      onClick={() => source && void showVideo(navigator, { videoPath: source, fileMimeType: 'video/mp4' })}
    >
      <LineIcon path={signs.play} size={40} />
    </button>
  )
}

const longestWay = 135
const longSeconds = 55

/** The longer a recording, the wider it is. It begins where its speaker is. A second tap ends it. */
export function Recording({ message, isOwn }: MediaProps & { isOwn: boolean }) {
  const sprintf = useSprintf()
  const player = useService(WordVoicePlayer)
  const { showToast } = useService(Toasts)
  const key = `recording ${MessageInfo.keyOf(message)}`
  const state = useVoicePlayState(key)
  const isMirrored = useStore(useService(AppLocalizations), ({ localeCode }) => isRTL(localeCode)) !== isOwn
  const source = addressOf(message)
  const duration = isJsonObject(message.content) ? String(message.content.duration ?? 0) : '0'
  const seconds = /^\d+$/.test(duration) ? Number(duration) : 0
  const way = 15 + (Math.min(seconds, longSeconds) / longSeconds) * longestWay
  const play = async () => {
    if (source) await player.toggle(WordVoiceSource.fromAddress(source, { key }))
    const { status, voiceSource } = player.state
    if (!source || (status === 'ERROR' && voiceSource?.key === key)) showToast(sprintf('Voice message unavailable'))
  }
  return (
    <div dir={isMirrored ? 'rtl' : 'ltr'} className={styles.recording} style={{ '--way': `${way}px` } as CSSProperties}>
      <AudioAnimationWidget
        state={state}
        color="currentColor"
        text={<bdi dir="ltr" className={styles.duration}>{`${duration}''`}</bdi>}
        onTap={() => void play()}
      />
    </div>
  )
}
