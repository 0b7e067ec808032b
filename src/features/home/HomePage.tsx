import { useRef, useState } from 'react'
import { useService, useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AssetIcon, Icon, LineIcon, signs } from '#/ui/icon'
import { ScrollView, type ScrollViewHandle } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import { IconPanel } from '#/ui/panel'
import { HomeFloatingNavigation } from './HomeFloatingNavigation'
import { HomeLearningPlace } from './HomeLearningPlace'
import { HomeMoreMenu } from './HomeMoreMenu'
import styles from './HomePage.module.css'
import { HomeStartChatPrompt } from './HomeStartChatPrompt'
import { useDay0Onboarding } from './useDay0Onboarding'
import { useExitRule } from './useExitRule'
import { useStudyLinks } from './useStudyLinks'

/** From here on the way back to the top is long. */
const farFromTop = 100

/** Where every learner begins, and where every other page returns to. */
export function HomePage() {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const list = useRef<ScrollViewHandle>(null)
  const [isScrolled, setIsScrolled] = useState(false)
  useExitRule()
  useDay0Onboarding() // before a waiting link is taken
  useStudyLinks()

  const refresh = async () => {
    const { refreshHome } = await import('./articles/refreshHome')
    return refreshHome(services)
  }
  const openMine = () => void navigator.navigateTo('/home/mine?showBackButton=true', { transition: 'slideFromLeft' })

  return (
    <BasePage
      decoration="right"
      leading={
        <div className={styles.menu}>
          <IconPanel size={36} background="var(--surface)" label={sprintf('Mine')} onTap={openMine}>
            <Icon name="homeStudyMenu" size={20} />
          </IconPanel>
        </div>
      }
      title={
        <button type="button" className={styles.search} onClick={() => void navigator.navigateTo('/search')}>
          <AssetIcon name="ic_search" size={20} />
          <span>{sprintf('Search words or articles')}</span>
        </button>
      }
      actions={<HomeMoreMenu />}
    >
      <ScrollView ref={list} onRefresh={refresh} onScroll={(offset) => setIsScrolled(offset > farFromTop)}>
        <div className={styles.content}>
          <HomeStartChatPrompt />
          <HomeLearningPlace />
        </div>
      </ScrollView>
      <button
        type="button"
        className={styles.top}
        data-shown={isScrolled || undefined}
        aria-label={sprintf('Back to top')}
        onClick={() => list.current?.element.scrollTo({ top: 0, behavior: 'smooth' })}
      >
        <LineIcon path={signs.up} size={36} strokeWidth={2} />
      </button>
      <HomeFloatingNavigation />
    </BasePage>
  )
}
