import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppConfig } from '#/model/config/AppConfig'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { Spinner } from '#/ui/loading'
import { IconButton } from '#/ui/style'
import { Toasts } from '#/ui/toast'
import { useVoicePlayState } from '#/views/voice/VoiceButton'
import { ChoiceRow } from './ChoiceRow'
import styles from './VoiceItem.module.css'

interface VoiceItemProps {
  voice: VoiceTone
  isSelected: boolean
  onSelect: () => void
}

/** A voice to choose, which can be heard first. */
export function VoiceItem({ voice, isSelected, onSelect }: VoiceItemProps) {
  const sprintf = useSprintf()
  const player = useService(WordVoicePlayer)
  const { voiceBaseUrl } = useService(AppConfig)
  const sample = WordVoiceSource.fromAddress(VoiceTone.getSampleAddress(voice, voiceBaseUrl))
  const state = useVoicePlayState(sample.key)
  const { showToast } = useService(Toasts)

  /** No other voice can stand in for this one. */
  const listen = async () => {
    await player.toggle(sample)
    const { status, voiceSource } = player.state
    if (status === 'ERROR' && voiceSource === sample) showToast(sprintf('Check your connection and try again.'))
  }
  return (
    <div className={styles.item}>
      <IconButton
        label={sprintf('Listen to %s', voice.name)}
        className={styles.play}
        aria-pressed={state !== 'prepared'}
        aria-busy={state === 'loading'}
        onClick={() => void listen()}
      >
        {state === 'loading' ? <Spinner size={20} /> : <VoiceWaveform isPlaying={state === 'playing'} />}
      </IconButton>
      <ChoiceRow title={voice.name} isSelected={isSelected} onSelect={onSelect} />
    </div>
  )
}

const VoiceWaveform = ({ isPlaying }: { isPlaying: boolean }) => (
  <span className={styles.waveform} data-playing={isPlaying || undefined}>
    <span />
    <span />
    <span />
    <span />
    <span />
  </span>
)
