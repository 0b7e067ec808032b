import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AssetIcon, Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './HomeFloatingNavigation.module.css'

const QuoteIcon = () => (
  <svg width="24" height="24" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
    <path d="M10 6v6c0 3.300-1.700 5.300-4.600 6l-.6-1.700c1.500-.5 2.300-1.500 2.400-3.300H4V6zm10 0v6c0 3.300-1.700 5.300-4.600 6l-.6-1.700c1.500-.5 2.300-1.500 2.400-3.300H14V6z" />
  </svg>
)

const destinations = [
  { address: '/sentence-library', label: 'home_navigation.Sentences', icon: <QuoteIcon /> },
  { address: '/home/dictionary', label: 'Dictionary', icon: <Icon name="tabDictionary" size={22} /> },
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
