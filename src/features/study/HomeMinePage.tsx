import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { StudyOverview } from '#/model/study/StudyOverview'
import { ScrollView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupView } from '#/ui/panel'
import { UserStudyOverviewView } from '#/views/study/UserStudyOverviewView'

/** The learner's own page. */
export function HomeMinePage() {
  const sprintf = useSprintf()
  const overview = useService(StudyOverview)
  return (
    <BasePage title={sprintf('Mine')} leading={<BackIconPanel />}>
      <ScrollView onRefresh={() => overview.refreshData()}>
        <GroupView>
          <UserStudyOverviewView />
        </GroupView>
      </ScrollView>
    </BasePage>
  )
}
