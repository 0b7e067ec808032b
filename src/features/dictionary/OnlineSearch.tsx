import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import styles from './OnlineSearch.module.css'
import { SectionHeading } from './SectionHeading'

/** Offers to ask the server for a word that the dictionary on the device may lack. */
export function OnlineSearch({ text, title }: { text: string; title: string | false }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (
    <section>
      {title && <SectionHeading title={title} />}
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.line}`}
        onClick={({ currentTarget }) => {
          currentTarget.focus({ preventScroll: true }) // puts the keyboard away
          navigateToWordPage(navigator, text)
        }}
      >
        <Icon name="file" size={14} className={styles.icon} />
        <span className={styles.text}>
          <strong>{sprintf('Online Search:')}</strong> <bdi>{text}</bdi>
        </span>
      </button>
    </section>
  )
}
