import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Pager, TabBar } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { FeaturedAlbumsView } from './FeaturedAlbumsView'
import styles from './LearningLibraryPage.module.css'
import { MyAlbumsView } from './MyAlbumsView'

const lastTab = 2

/** The learner's libraries, and those that others publish. */
export function LearningLibraryPage({ initialTab }: { initialTab: number }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const [index, setIndex] = useState(() => Math.min(lastTab, Math.max(0, initialTab)))
  const tabs = [sprintf('My Created'), sprintf('My Favorites'), sprintf('Learning Plaza')]
  const position = { tabs, index, onIndexChange: setIndex }
  return (
    <BasePage
      title={sprintf('Learning Library')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.new}`}
          onClick={() => void navigator.navigateTo('/editAlbum')}
        >
          <Icon name="add" size={18} />
          {sprintf('New')}
        </button>
      }
    >
      <div className={CommonStyle.column}>
        <TabBar {...position} layout="start" />
        <div className={styles.pages}>
          <Pager {...position} count={tabs.length}>
            {(index) =>
              index === lastTab ? (
                <FeaturedAlbumsView />
              ) : (
                <MyAlbumsView kind={index === 0 ? 'created' : 'collected'} onExplore={() => setIndex(lastTab)} />
              )
            }
          </Pager>
        </div>
      </div>
    </BasePage>
  )
}
