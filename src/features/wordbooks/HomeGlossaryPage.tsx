/*
 * Frames the word book home with a title bar whose buttons lead to the player, typing practice and
 * the study pages. The two practice buttons go through one check against the state of the learning
 * day, while the menu navigates without it. The content itself is drawn by the components inside
 * the page.
 */
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningDay } from '#/model/learning/LearningDay'
import { IconButton } from '#/ui/controls'
import { AssetIcon, Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { MenuPanel } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { GlossaryHomeContent } from './GlossaryHomeContent'

/** The home of the word books: the book that is learned, and the learner's own words. */
export function HomeGlossaryPage({ showBackButton }: { showBackButton: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const learning = useService(LearningDay)
  // A total of 0 counts only once the status is "ready", as the figures may not be loaded before
  // that. Until then practice is not held back.
  const isEmpty = useStore(learning, (state) => state.status === 'ready' && state.bookLearningStats.totalWords === 0)

  // Practice needs words, so with an empty book the learner gets a message in place of a page
  // without content.
  const practise = (address: string) => {
    if (isEmpty) showToast(sprintf('No glossary book selected or no words'))
    else void navigator.navigateTo(address)
  }
  // Each key is also the address that is passed to navigateTo, so changing a key changes where the
  // entry leads.
  const menu = [
    {
      key: '/study/settings',
      title: sprintf('Learning Settings'),
      icon: <AssetIcon name="ic_glossary_set_color" size={18} tint="currentColor" />,
    },
    { key: '/study/learning-data', title: sprintf('Learning Data'), icon: 'datetime' },
  ] as const
  return (
    <BasePage
      title={sprintf('title.Words')}
      leading={showBackButton && <BackIconPanel />}
      decoration="right"
      actions={
        <>
          <IconButton label={sprintf('Play')} onClick={() => practise('/glossary/player?book=learning')}>
            <AssetIcon name="ic_glossary_player_color" />
          </IconButton>
          <IconButton label={sprintf('Typing Practice')} onClick={() => practise('/glossary/typing')}>
            <Icon name="chat_input_keyboard" />
          </IconButton>
          <MenuPanel items={menu} onSelected={({ key }) => void navigator.navigateTo(key)} />
        </>
      }
    >
      <DatabasesView>
        <GlossaryHomeContent />
      </DatabasesView>
    </BasePage>
  )
}
