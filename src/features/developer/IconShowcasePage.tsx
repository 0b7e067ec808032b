import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Clipboard } from '#/platform/Clipboard'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, IconFontRegistry } from '#/ui/icon'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { SearchInput } from '#/views/search/SearchInput'
import styles from './IconShowcasePage.module.css'

const allIcons = [...IconFontRegistry.getAllIcons()]

/** Every glyph of the icon fonts; a tap copies its name. */
export function IconShowcasePage() {
  const sprintf = useSprintf()
  const clipboard = useService(Clipboard)
  const { showToast } = useService(Toasts)
  const [search, setSearch] = useState('')
  const shown = allIcons.filter(([name]) => name.toLowerCase().includes(search.toLowerCase()))

  const copyIconName = async (name: string) => {
    if (await clipboard.copy(name)) showToast(sprintf('Copied: %s', name), { align: 'bottom' })
  }
  return (
    <BasePage title={sprintf('Icon Preview')} leading={<BackIconPanel />}>
      <div className={styles.search}>
        <SearchInput hintText={sprintf('Search icon names...')} value={search} onChange={setSearch} />
      </div>
      <p className={styles.total}>{sprintf('Total: %s icons', shown.length)}</p>
      <ul className={styles.icons} dir="ltr">
        {shown.map(([name, glyph]) => (
          <li key={name}>
            <button
              type="button"
              className={`${CommonStyle.pressable} ${styles.icon}`}
              onClick={() => void copyIconName(name)}
            >
              <Icon glyph={glyph} />
              <span className={styles.name}>{name}</span>
            </button>
          </li>
        ))}
      </ul>
    </BasePage>
  )
}
