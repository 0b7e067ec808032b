import { useSprintf } from '#/i18n/react'
import { BackIconPanel, BasePage } from '#/ui/page'
import { HomeSearchContentView } from './HomeSearchContentView'

interface HomeDictionaryPageProps {
  /** Whether another page has opened it. On the home page it is one of the tabs. */
  showBackButton: boolean
}

export function HomeDictionaryPage({ showBackButton }: HomeDictionaryPageProps) {
  const sprintf = useSprintf()
  return (
    <BasePage
      title={sprintf('Dictionary')}
      leading={showBackButton && <BackIconPanel />}
      decoration="right"
      isResizedForKeyboard
    >
      <HomeSearchContentView />
    </BasePage>
  )
}
