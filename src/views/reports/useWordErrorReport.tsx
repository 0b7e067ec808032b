import { useState } from 'react'
import { useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { type WordReport, WordReports } from '#/model/words/WordReports'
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
  entry: Pick<WordReport, 'word' | 'dictId'>
  /** What the report is of, where the page knows it. Otherwise the learner says what is wrong. */
  place?: string
  onClose: () => void
}

/** Opens the sheet in which a learner tells of a mistake in a word. */
export function useWordErrorReport() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return (entry: WordErrorReportDialogProps['entry'], place?: string) =>
    void sheets.showCustomModalBottomSheet<void>(
      ({ close }) => <WordErrorReportDialog entry={entry} place={place} onClose={close} />,
      {
        title: sprintf('Report Error'),
        showCloseAction: true,
        showSplitDivider: true,
      },
    )
}

/** A report that fails leaves everything as it was written. */
function WordErrorReportDialog({ entry, place, onClose }: WordErrorReportDialogProps) {
  const sprintf = useSprintf()
  const reports = useService(WordReports)
  const { showToast } = useService(Toasts)
  const [kind, setKind] = useState<ErrorType | null>(null)
  const [text, setText] = useState('')
  const [image, setImage] = useState<File | null>(null)
  const [isUploading, setUploading] = useState(false)
  const isMounted = useIsMounted()

  const submit = async () => {
    const { word, dictId } = entry
    const report = { word, dictId, type: place ?? kind ?? '', text: text.trim() }
    if (place && !report.text && !image) return showToast(sprintf('Please input the error content.'))
    setUploading(true)
    const answer = await reports.reportError(report, image)
    if (!isMounted.current) return
    setUploading(false)
    if (answer.ok) {
      showToast(sprintf('Submitted successfully'))
      onClose()
    } else if (answer.error === 'picture') showToast(sprintf('Failed to upload report image'))
  }
  return (
    <form className={styles.form} onSubmit={(event) => event.preventDefault()}>
      {!place && (
        <div className={styles.types}>
          {(Object.keys(errorTypes) as ErrorType[]).map((type) => (
            <button
              key={type}
              type="button"
              className={`${CommonStyle.pressable} ${styles.type}`}
              aria-pressed={type === kind}
              onClick={() => setKind(type === kind ? null : type)}
            >
              {sprintf(errorTypes[type])}
            </button>
          ))}
        </div>
      )}
      <WordCountTextField
        value={text}
        onChange={setText}
        hintText={sprintf('Please describe the error.')}
        minLines={3}
        maxLines={5}
        showCounter={false}
      />
      <ReportImageAttachment image={image} onChange={setImage} isBusy={isUploading} />
      <Button disabled={!(place || kind) || isUploading} onClick={() => void submit()}>
        {sprintf(isUploading ? 'Uploading...' : 'Submit')}
      </Button>
    </form>
  )
}
