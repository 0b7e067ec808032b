import { type CSSProperties, useState } from 'react'
import { useBusy, useIsMounted, useLatest, useService } from '#/base/react'
import { EventThrottler } from '#/base/timing/EventThrottler'
import { useSprintf } from '#/i18n/react'
import { AssetIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { SearchInput } from './SearchInput'
import styles from './SearchView.module.css'

interface SearchViewProps {
  value: string
  onChange: (text: string) => void
  /** Gets the trimmed text a second after its last change, and at once for the search key. */
  onSearch?: (text: string) => Promise<unknown>
  /** Any CSS colours. */
  hintColor?: string
  textColor?: string
  backgroundColor?: string
  /** For the space around it. */
  className?: string
}

/** The search of a list: a bar that a tap turns into a field. */
export function SearchView({ value, onChange, onSearch, className = '', ...colors }: SearchViewProps) {
  const sprintf = useSprintf()
  const throttler = useService(EventThrottler)
  const [isResting, setResting] = useState(true)
  const [isSearching, whileSearching] = useBusy()
  const latest = useLatest({ value, onSearch })
  const isMounted = useIsMounted()

  const performSearch = async () => {
    const { value, onSearch } = latest.current
    if (onSearch && isMounted.current) await whileSearching(onSearch(value.trim()))
  }
  const change = (text: string) => {
    onChange(text)
    if (onSearch) throttler.debounce(performSearch)
  }

  const style = {
    '--search-view-hint': colors.hintColor,
    '--search-view-text': colors.textColor,
    '--search-view-background': colors.backgroundColor,
  } as CSSProperties
  return (
    <search className={`${styles.view} ${className}`} style={style}>
      <button type="button" className={styles.guide} inert={!isResting} onClick={() => setResting(false)}>
        <AssetIcon name="ic_search" size={20} />
        {sprintf('Search')}
      </button>
      <div className={styles.row} inert={isResting}>
        <SearchInput
          takesFocus={!isResting}
          hintText={sprintf('Search')}
          value={value}
          onChange={change}
          onSubmit={performSearch}
        />
        <div className={styles.end}>
          {isSearching ? (
            <Spinner size={16} label={sprintf('Loading...')} />
          ) : (
            <button
              type="button"
              className={styles.cancel}
              onClick={() => {
                change('')
                setResting(true)
              }}
            >
              {sprintf('Cancel')}
            </button>
          )}
        </div>
      </div>
    </search>
  )
}
