import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import styles from './HomePage.module.css'

/** Until the real home page stands: the way to every page that works. */
export function HomePage({ entrances }: { entrances: Readonly<Record<string, TextKey>> }) {
  const navigator = useService(Navigator)
  const sprintf = useSprintf()
  return (
    <BasePage
      title={
        <h1 className={styles.title}>
          <img src="/assets/images/img_small_logo.webp" alt="" width={32} height={32} />
          {'Tavrino'}
        </h1>
      }
    >
      <nav className={styles.routes} aria-label={sprintf('Pages')}>
        {Object.entries(entrances).map(([name, title]) => (
          <button key={name} type="button" onClick={() => void navigator.navigateTo(name)}>
            {sprintf(title)}
          </button>
        ))}
      </nav>
    </BasePage>
  )
}
