import { useState } from 'react'
import { useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { WordReports } from '#/model/words/WordReports'
import { WordCountTextField } from '#/ui/input'
import { Sheets } from '#/ui/sheet'
import { Button } from '#/ui/style'
import CommonStyle from '#/ui/style/common.module.css'
import { Toasts } from '#/ui/toast'
import { ReportImageAttachment } from './ReportImageAttachment'
import styles from './WordErrorReportDialog.module.css'

/** What can be wrong, as the server knows it and as it is called. */
const errorTypes = {
  Pronunciation: 'ReportErrorType_Word_Pronunciation',
  Explain: 'ReportErrorType_Word_Explain',
  Related: 'ReportErrorType_Word_Related',
  Phrases: 'ReportErrorType_Word_Phrases',
  Examples: 'ReportErrorType_Word_Examples',
  Other: 'ReportErrorType_Word_Other',
} as const satisfies Record<string, TextKey>

type ErrorType = keyof typeof errorTypes

interface WordErrorReportDialogProps {
  entry: DictionaryEntry
  onClose: () => void
}

/** Opens the sheet in which a learner says what is wrong with a word. */
export function useWordErrorReport() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return (entry: DictionaryEntry) =>
    void sheets.showCustomModalBottomSheet<void>(
      ({ close }) => <WordErrorReportDialog entry={entry} onClose={close} />,
      {
        title: sprintf('Report Error'),
        showCloseAction: true,
        showSplitDivider: true,
      },
    )
}

/** A report that fails leaves everything as it was written. */
function WordErrorReportDialog({ entry, onClose }: WordErrorReportDialogProps) {
  const sprintf = useSprintf()
  const reports = useService(WordReports)
  const { showToast } = useService(Toasts)
  const [type, setType] = useState<ErrorType | null>(null)
  const [text, setText] = useState('')
  const [image, setImage] = useState<File | null>(null)
  const [isUploading, setUploading] = useState(false)
  const isMounted = useIsMounted()

  const submit = async () => {
    if (!type) return
    setUploading(true)
    const { word, dictId } = entry
    const answer = await reports.reportError({ word, dictId, type, text: text.trim() }, image)
    if (!isMounted.current) return
    setUploading(false)
    if (answer.ok) {
      showToast(sprintf('Submitted successfully'))
      onClose()
    } else if (answer.error === 'picture') showToast(sprintf('Failed to upload report image'))
  }
  return (
    <form className={styles.form} onSubmit={(event) => event.preventDefault()}>
      <div className={styles.types}>
        {(Object.keys(errorTypes) as ErrorType[]).map((kind) => (
          <button
            key={kind}
            type="button"
            className={`${CommonStyle.pressable} ${styles.type}`}
            aria-pressed={kind === type}
            onClick={() => setType(kind === type ? null : kind)}
          >
            {sprintf(errorTypes[kind])}
          </button>
        ))}
      </div>
      <WordCountTextField
        value={text}
        onChange={setText}
        hintText={sprintf('Please describe the error.')}
        minLines={3}
        maxLines={5}
        showCounter={false}
      />
      <ReportImageAttachment image={image} onChange={setImage} isBusy={isUploading} />
      <Button disabled={!type || isUploading} onClick={() => void submit()}>
        {sprintf(isUploading ? 'Uploading...' : 'Submit')}
      </Button>
    </form>
  )
}
