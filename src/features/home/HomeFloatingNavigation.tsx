import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AssetIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './HomeFloatingNavigation.module.css'

const destinations = [
  {
    address: '/sentence-library',
    label: 'home_navigation.Sentences',
    icon: <AssetIcon name="ic_tab_sentences" size={24} />,
  },
  { address: '/home/dictionary', label: 'Dictionary', icon: <AssetIcon name="ic_tab_dictionary" size={22} /> },
  { address: '/home/glossary', label: 'home_navigation.Words', icon: <AssetIcon name="ic_tab_glossary" size={22} /> },
] as const

/** The ways that learners take most, always under the thumb. */
export function HomeFloatingNavigation({ stands }: { stands: (address: string) => boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const standing = destinations.filter(({ address }) => stands(address))
  if (standing.length === 0) return null
  return (
    <nav className={styles.navigation}>
      {standing.map(({ address, label, icon }) => (
        <button
          key={address}
          type="button"
          className={CommonStyle.pressable}
          onClick={() => void navigator.navigateTo(`${address}?showBackButton=true`)}
        >
          {icon}
          {sprintf(label)}
        </button>
      ))}
    </nav>
  )
}
