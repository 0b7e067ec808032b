import { useSprintf } from '#/i18n/react'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './TranslateButton.module.css'

/** Two letters of two languages. */
const translate =
  'M4 6h9M8.500 4v2M11 6c-.8 3.500-3 6.200-6.500 8M6.500 8.500c1 2.400 2.700 4.200 5 5.300M12.500 20l4-9.500 4 9.500M13.900 17h5.200'

interface TranslateButtonProps {
  isTranslating: boolean
  onTap: () => void
}

/** Has a translation written into the field beside it. */
export function TranslateButton({ isTranslating, onTap }: TranslateButtonProps) {
  const sprintf = useSprintf()
  return (
    <button
      type="button"
      className={`${styles.button} ${CommonStyle.touchTarget}`}
      disabled={isTranslating}
      onClick={onTap}
    >
      {isTranslating ? <Spinner size={14} /> : <LineIcon path={translate} size={16} />}
      {sprintf(isTranslating ? 'Translating...' : 'AI Translate')}
    </button>
  )
}
