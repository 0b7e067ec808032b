import { type ComponentType, type ReactNode, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import styles from './HomeFloatingNavigation.module.css'

/** The ways that learners take most, always under the thumb. */
export function HomeFloatingNavigation() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const [Creator, setCreator] = useState<ComponentType<{ onEnd: () => void }>>()

  const create = () =>
    import('./articles/ArticleCreator').then(
      ({ ArticleCreator }) => setCreator(() => ArticleCreator),
      () => showToast(sprintf('Check your connection and try again.')),
    )
  const button = (label: string, icon: ReactNode, open: () => void) => (
    <button type="button" className={CommonStyle.pressable} onClick={open}>
      <span className={styles.icon}>{icon}</span>
      {label}
    </button>
  )
  const way = (address: string, label: string, icon: ReactNode) =>
    button(label, icon, () => void navigator.navigateTo(`${address}?showBackButton=true`))
  return (
    <nav className={styles.navigation}>
      {way('/sentence-library', sprintf('home_navigation.Sentences'), <AssetIcon name="ic_tab_sentences" size={24} />)}
      {button(
        sprintf('Create'),
        <AssetIcon name="ic_content_add" size={26} className={styles.create} />,
        () => void create(),
      )}
      {way('/home/glossary', sprintf('home_navigation.Words'), <AssetIcon name="ic_tab_glossary" size={22} />)}
      {Creator && <Creator onEnd={() => setCreator(undefined)} />}
    </nav>
  )
}
