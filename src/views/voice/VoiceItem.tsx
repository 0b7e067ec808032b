import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppConfig } from '#/model/config/AppConfig'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { ChoiceRow } from '#/ui/panel'
import { useSay } from './useSay'
import { useVoicePlayState } from './VoiceButton'
import styles from './VoiceItem.module.css'

interface VoiceItemProps {
  voice: VoiceTone
  isSelected: boolean
  onSelect: () => void
  /** Opens what can be done with it. */
  onOptions?: () => void
}

/** The id of a cloned voice ends with the time of its making. */
function dayOf({ id, url }: VoiceTone): string | undefined {
  const time = new Date(Number(/_(\d+)$/.exec(id)?.[1] ?? Number.NaN))
  if (!url || Number.isNaN(time.getTime())) return undefined
  const digits = (part: number) => String(part).padStart(2, '0')
  return `${digits(time.getMonth() + 1)}-${digits(time.getDate())}`
}

/** A voice to choose, which can be heard first. */
export function VoiceItem({ voice, isSelected, onSelect, onOptions }: VoiceItemProps) {
  const sprintf = useSprintf()
  const listen = useSay('toggle')
  const { voiceBaseUrl } = useService(AppConfig)
  const sample = WordVoiceSource.fromAddress(VoiceTone.getSampleAddress(voice, voiceBaseUrl))
  const state = useVoicePlayState(sample.key)
  const day = dayOf(voice)

  return (
    <div className={styles.item}>
      <IconButton
        label={sprintf('Listen to %s', voice.name)}
        className={styles.play}
        aria-pressed={state !== 'prepared'}
        aria-busy={state === 'loading'}
        onClick={() => void listen(sample)}
      >
        {state === 'loading' ? <Spinner size={20} /> : <VoiceWaveform isPlaying={state === 'playing'} />}
      </IconButton>
      <ChoiceRow
        title={voice.name}
        subtitle={day && `${sprintf('Created on')} ${day}`}
        isSelected={isSelected}
        onSelect={onSelect}
      />
      {onOptions && (
        <IconButton label={sprintf('More')} onClick={onOptions}>
          <Icon name="more_vert" size={20} />
        </IconButton>
      )}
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
