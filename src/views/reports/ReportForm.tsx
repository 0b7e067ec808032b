import { useState } from 'react'
import type { Outcome } from '#/base/Outcome'
import { useBusy, useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Button, WordCountTextField } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Toasts } from '#/ui/toast'
import styles from './ReportForm.module.css'
import { ReportImageAttachment } from './ReportImageAttachment'

interface ReportFormProps {
  /** What can be wrong, by the names that the server knows. One has to be chosen, if there are any. */
  kinds?: Readonly<Record<string, TextKey>>
  hintText: string
  /** What to say to somebody who has neither written nor attached anything. Without it that is allowed. */
  emptyText?: string
  sentText: string
  onSend: (kind: string, text: string, image: File | null) => Promise<Outcome<null, 'picture' | 'report'>>
  onClose: () => void
}

/** What a learner tells the makers. A report that fails leaves everything as it was written. */
export function ReportForm({ kinds = {}, hintText, emptyText, sentText, onSend, onClose }: ReportFormProps) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const [kind, setKind] = useState('')
  const [text, setText] = useState('')
  const [image, setImage] = useState<File | null>(null)
  const [isUploading, whileUploading] = useBusy()
  const isMounted = useIsMounted()
  const names = Object.keys(kinds)

  const submit = async () => {
    if (emptyText && !text.trim() && !image) return showToast(emptyText)
    const answer = await whileUploading(onSend(kind, text.trim(), image))
    if (!isMounted.current) return
    if (answer.ok) {
      showToast(sentText)
      onClose()
    } else if (answer.error === 'picture') showToast(sprintf('Failed to upload report image'))
  }
  return (
    <form className={styles.form} onSubmit={(event) => event.preventDefault()}>
      {names.length > 0 && (
        <div className={styles.types}>
          {names.map((name) => (
            <button
              key={name}
              type="button"
              className={`${CommonStyle.pressable} ${styles.type}`}
              aria-pressed={name === kind}
              onClick={() => setKind(name === kind ? '' : name)}
            >
              {sprintf(kinds[name] as TextKey)}
            </button>
          ))}
        </div>
      )}
      <WordCountTextField
        value={text}
        onChange={setText}
        hintText={hintText}
        minLines={3}
        maxLines={5}
        showCounter={false}
      />
      <ReportImageAttachment image={image} onChange={setImage} isBusy={isUploading} />
      <Button disabled={(names.length > 0 && !kind) || isUploading} onClick={() => void submit()}>
        {sprintf(isUploading ? 'Uploading...' : 'Submit')}
      </Button>
    </form>
  )
}
