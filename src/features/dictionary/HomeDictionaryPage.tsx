import { useSprintf } from '#/i18n/react'
import { BackIconPanel, BasePage } from '#/ui/page'
import CommonStyle from '#/ui/style/common.module.css'
import { HomeSearchContentView } from './HomeSearchContentView'

interface HomeDictionaryPageProps {
  /** Whether another page has opened it. On the home page it is one of the tabs. */
  showBackButton: boolean
}

export function HomeDictionaryPage({ showBackButton }: HomeDictionaryPageProps) {
  const sprintf = useSprintf()
  const title = sprintf('Dictionary')
  return (
    <BasePage
      title={showBackButton ? title : <h1 className={CommonStyle.homeAppBarTitleTextStyle}>{title}</h1>}
      leading={showBackButton && <BackIconPanel />}
      decoration="right"
      isResizedForKeyboard
    >
      <HomeSearchContentView />
    </BasePage>
  )
}
