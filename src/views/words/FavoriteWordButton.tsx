import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FeatureSwitchConfig } from '#/model/config/FeatureSwitchConfig'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Toasts } from '#/ui/toast'
import { useFavoriteWord } from './useFavoriteWord'

interface FavoriteWordButtonProps {
  word: string
  size?: number
  onAdded?: () => void
}

/** The star with which the learner collects a word, in an app that has word books. */
export function FavoriteWordButton({ word, size = 22, onAdded }: FavoriteWordButtonProps) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const [isFavorite, toggle] = useFavoriteWord(word)
  const hasBooks = useStore(useService(FeatureSwitchConfig), (state) => state.glossary)
  const change = async () => {
    if (!(await toggle())) showToast(sprintf('Operation failed, please try again'))
    else if (!isFavorite) onAdded?.()
  }
  if (!hasBooks) return null
  return (
    <IconButton label={sprintf('collect.Favorite')} aria-pressed={isFavorite} onClick={() => void change()}>
      <Icon
        name={isFavorite ? 'collect_fill' : 'collect'}
        size={size}
        className={isFavorite ? CommonStyle.star : undefined}
      />
    </IconButton>
  )
}
