import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { LearnerReports, type WordReport } from '#/model/reports/LearnerReports'
import { Sheets } from '#/ui/sheet'
import { ReportForm } from './ReportForm'

/** What can be wrong, as the server knows it and as it is called. */
const errorTypes = {
  Pronunciation: 'ReportErrorType_Word_Pronunciation',
  Explain: 'ReportErrorType_Word_Explain',
  Related: 'ReportErrorType_Word_Related',
  Phrases: 'ReportErrorType_Word_Phrases',
  Examples: 'ReportErrorType_Word_Examples',
  Other: 'ReportErrorType_Word_Other',
} as const satisfies Record<string, TextKey>

/**
 * Opens the sheet in which a learner tells of a mistake in a word. `place` is what the report is of, where the page knows
 * it; otherwise the learner says what is wrong.
 */
export function useWordErrorReport() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const reports = useService(LearnerReports)
  return ({ word, dictId }: Pick<WordReport, 'word' | 'dictId'>, place?: string) =>
    void sheets.showCustomModalBottomSheet<void>(
      ({ close }) => (
        <ReportForm
          kinds={place ? undefined : errorTypes}
          hintText={sprintf('Please describe the error.')}
          emptyText={place && sprintf('Please input the error content.')}
          sentText={sprintf('Submitted successfully')}
          onSend={(kind, text, image) => reports.reportError({ word, dictId, type: place ?? kind, text }, image)}
          onClose={close}
        />
      ),
      { title: sprintf('Report Error'), showCloseAction: true, showSplitDivider: true },
    )
}
