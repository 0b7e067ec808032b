import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { type ContentReport, LearnerReports } from '#/model/reports/LearnerReports'
import { Sheets } from '#/ui/sheet'
import { ReportForm } from './ReportForm'

/** The reasons, as the server knows them and as they are called. */
const reasons = {
  'Harmful/Unsafe': 'ReportType_Harmful',
  'Pornographic/Vulgar': 'ReportType_Pornographic',
  'Insults/Attacks': 'ReportType_Insults',
  'Illegal/Criminal': 'ReportType_Illegal',
  Other: 'ReportType_Other',
} as const satisfies Record<string, TextKey>

/** Opens the sheet in which a learner reports an article, a library or somebody in a chat as unacceptable. */
export function useContentReport() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const reports = useService(LearnerReports)
  return ({ from, fromId }: Pick<ContentReport, 'from' | 'fromId'>) =>
    void sheets.showCustomModalBottomSheet<void>(
      ({ close }) => (
        <ReportForm
          kinds={reasons}
          hintText={sprintf(
            'We would like to know the reason for your report. You can describe the issue you encountered.',
          )}
          sentText={sprintf('Report submitted')}
          onSend={(type, text, image) => reports.report({ type, from, fromId, text }, image)}
          onClose={close}
        />
      ),
      { title: sprintf('Report'), showCloseAction: true, showSplitDivider: true },
    )
}
