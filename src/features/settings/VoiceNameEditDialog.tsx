import { useState } from 'react'
import { useBusy, useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { UserVoiceTones } from '#/model/voice/UserVoiceTones'
import { Button, WordCountTextField } from '#/ui/controls'
import { Toasts } from '#/ui/toast'
import styles from './VoiceNameEditDialog.module.css'

interface VoiceNameEditDialogProps {
  /** Of the sample. */
  url: string
  name: string
  onClose: () => void
}

/** Gives a cloned voice another name. */
export function VoiceNameEditDialog({ url, name, onClose }: VoiceNameEditDialogProps) {
  const sprintf = useSprintf()
  const voices = useService(UserVoiceTones)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const [text, setText] = useState(name)
  const [isSaving, whileSaving] = useBusy()

  const save = async () => {
    const wanted = text.trim()
    if (!wanted || wanted === name) return onClose()
    const isDone = await whileSaving(voices.rename(url, wanted))
    if (!isMounted.current) return
    showToast(sprintf(isDone ? 'Name updated' : 'Failed to update name'))
    if (isDone) onClose()
  }
  return (
    <div className={styles.form}>
      <WordCountTextField
        value={text}
        onChange={setText}
        hintText={sprintf('Enter voice name')}
        maxLines={2}
        wordLimit={30}
      />
      <Button variant="positive" isBusy={isSaving} onClick={() => void save()}>
        {sprintf('Confirm')}
      </Button>
    </div>
  )
}
