import { useEffect, useRef, useState } from 'react'
import { useBusy, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import { VoiceCloning } from '#/model/voice/VoiceCloning'
import { pickFiles } from '#/platform/pickFiles'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon, signs } from '#/ui/icon'
import { TabBar } from '#/ui/list'
import { Spinner } from '#/ui/loading'
import { Navigator, useRoute } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { useVoiceRecording } from '#/views/voice/useVoiceRecording'
import { VoiceRecordingOverlay } from '#/views/voice/VoiceRecordingOverlay'
import styles from './VoiceClonePage.module.css'

const textToRead =
  'I study English a little every day. I look up words, listen to real examples, keep the ones I like and talk with a ' +
  'coach about them. Then I read, listen and speak.'
const shortestSeconds = 10
const formats = ['mp3', 'wav', 'm4a']

const uploadPath = 'M12 16V4M7 9l5-5 5 5M5 20h14'

/** Where the learner gives the app a sample of a voice. It closes with the address of the new one. */
export function VoiceClonePage() {
  const sprintf = useSprintf()
  const [index, setIndex] = useState(0)
  const { isUploading, upload } = useUpload()
  const { showToast } = useService(Toasts)
  const [recording, setRecording] = useState<VoiceRecording>()
  const { recorder, hold } = useVoiceRecording((next) => {
    if (next.seconds < shortestSeconds)
      return showToast(sprintf('Recording too short, please record at least 10 seconds'))
    setRecording(next)
    void upload(next.file)
  })
  const tabs = [sprintf('Record'), sprintf('Upload Audio')]
  const icons = [signs.microphone, uploadPath].map((path) => <LineIcon key={path} path={path} size={18} />)
  const source = { isUploading, onSample: upload }
  return (
    <>
      <BasePage title={sprintf('Voice Clone')} leading={<BackIconPanel />}>
        <div className={styles.page}>
          <h2 className={styles.headline}>{sprintf('Clone Your Voice')}</h2>
          <p className={styles.task}>{sprintf('Read the following text clearly\n(10-30 seconds)')}</p>
          <p className={styles.text} lang="en" dir="ltr">
            {textToRead}
          </p>
          <p className={styles.hint}>{sprintf('You can also record from playing audio or video')}</p>
          <TabBar tabs={tabs} icons={icons} index={index} onIndexChange={(next) => isUploading || setIndex(next)} />
          <div role="tabpanel" aria-label={tabs[index]} className={styles.source}>
            {index === 0 ? (
              <RecordedSample {...source} recorder={recorder} hold={hold} recording={recording} />
            ) : (
              <PickedSample {...source} />
            )}
          </div>
        </div>
      </BasePage>
      <VoiceRecordingOverlay recorder={recorder} place="bottom" />
    </>
  )
}

interface SourceProps {
  isUploading: boolean
  onSample: (sample: File) => Promise<void>
}

type RecordedSampleProps = SourceProps &
  ReturnType<typeof useVoiceRecording> & {
    /** The last one that was long enough. */
    recording: VoiceRecording | undefined
  }

function RecordedSample({ isUploading, onSample, recorder, hold, recording }: RecordedSampleProps) {
  const sprintf = useSprintf()
  const isRecording = useStore(recorder, ({ status }) => status !== 'idle')
  const { onPointerMove: _, ...press } = hold // a reader's finger may wander
  return (
    <>
      <RoundButton
        {...press}
        path={isRecording ? signs.stop : signs.microphone}
        text={sprintf(isRecording ? 'Release to stop' : 'Hold to record')}
        isUploading={isUploading}
        data-recording={isRecording || undefined}
      />
      {recording && !isUploading && !isRecording && (
        <div className={styles.complete} role="status">
          {sprintf('Recording complete: %s seconds', recording.seconds)}
          <Button variant="text" onClick={() => void onSample(recording.file)}>
            {sprintf('Retry')}
          </Button>
        </div>
      )}
    </>
  )
}

function PickedSample({ isUploading, onSample }: SourceProps) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const pick = async () => {
    const [file] = await pickFiles({ accept: formats.map((format) => `.${format}`).join() })
    if (!file) return
    const format = file.name.split('.').at(-1)?.toLowerCase() ?? ''
    if (!formats.includes(format)) showToast(sprintf('Only mp3, wav, and m4a files are supported'))
    else if (file.size === 0) showToast(sprintf('Invalid audio file'))
    else void onSample(file)
  }
  return (
    <RoundButton
      path={uploadPath}
      text={sprintf('Select audio file')}
      isUploading={isUploading}
      onClick={() => void pick()}
    />
  )
}

interface RoundButtonProps extends React.ComponentProps<'button'> {
  path: string
  text: string
  isUploading: boolean
}

function RoundButton({ path, text, isUploading, ...button }: RoundButtonProps) {
  const sprintf = useSprintf()
  const label = isUploading ? sprintf('Uploading...') : text
  return (
    <>
      <button
        {...button}
        type="button"
        className={`${CommonStyle.pressable} ${styles.round}`}
        aria-label={label}
        aria-busy={isUploading}
        disabled={isUploading}
      >
        {isUploading ? <Spinner size={32} /> : <LineIcon path={path} size={40} />}
      </button>
      <p className={styles.status} aria-hidden="true">
        {label}
      </p>
    </>
  )
}

function useUpload() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const cloning = useService(VoiceCloning)
  const { showToast } = useService(Toasts)
  const route = useRoute()
  const [isUploading, whileUploading] = useBusy()
  const life = useRef(new AbortController())
  useEffect(() => {
    life.current = new AbortController()
    return () => life.current.abort()
  }, [])

  const upload = async (sample: File) => {
    const { signal } = life.current
    const answer = await whileUploading(cloning.clone(sample, signal))
    if (signal.aborted) return
    if (answer.ok) {
      showToast(sprintf('Upload success'))
      return navigator.close(route.id, answer.value)
    }
    const { error } = answer
    if (!('message' in error)) return showToast(sprintf('Operation failed, please try again'))
    showToast(`${sprintf('Upload failed')}: ${error.message || sprintf('Check your connection and try again.')}`)
  }
  return { isUploading, upload }
}
