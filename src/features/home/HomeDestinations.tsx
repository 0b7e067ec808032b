import type { ReactNode } from 'react'
import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { AssetIcon, Icon, LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './HomeDestinations.module.css'

interface Destination {
  readonly address: string
  /** What the page is told. */
  readonly query?: string
  readonly title: TextKey
  readonly description: TextKey
  readonly icon: ReactNode
}

const destinations: readonly Destination[] = [
  {
    address: '/articles',
    title: 'Articles',
    description: 'Read and listen, also to texts of your own',
    icon: <Icon name="articleKnowledge" size={24} />,
  },
  {
    address: '/learning-library',
    title: 'Learning Library',
    description: 'Articles in an order of your own',
    icon: <LineIcon path="M5 4v16M9.5 4v16M13.5 5l5 14.5M3 20h18" size={24} />,
  },
  {
    address: '/glossary/player',
    query: '?book=learning',
    title: 'Play Mode',
    description: 'Listen to your words anywhere',
    icon: <AssetIcon name="ic_glossary_player_color" size={24} tint="currentColor" />,
  },
  {
    address: '/glossary/typing',
    title: 'Typing Practice',
    description: 'Spell your words by ear and by heart',
    icon: <Icon name="chat_input_keyboard" size={24} />,
  },
  {
    address: '/study/statistics',
    title: 'Learning Statistics',
    description: 'See how far you have come',
    icon: <Icon name="history" size={24} />,
  },
]

/** The ways to learn, as large cards. */
export function HomeDestinations({ stands }: { stands: (address: string) => boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (
    <div className={styles.destinations}>
      {destinations
        .filter(({ address }) => stands(address))
        .map(({ address, query = '', title, description, icon }) => (
          <button
            key={address}
            type="button"
            className={`${CommonStyle.pressable} ${styles.card}`}
            onClick={() => void navigator.navigateTo(address + query)}
          >
            <span className={styles.icon}>{icon}</span>
            <b>{sprintf(title)}</b>
            <small>{sprintf(description)}</small>
          </button>
        ))}
    </div>
  )
}
