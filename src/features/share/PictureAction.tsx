import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, LineIcon, signs } from '#/ui/icon'
import styles from './PictureAction.module.css'

interface ActionProps {
  onClick: () => void
}

export function SaveAction({ onClick }: ActionProps) {
  const sprintf = useSprintf()
  return <PictureAction label={sprintf('Save')} icon={<LineIcon path={signs.download} size={26} />} onClick={onClick} />
}

export function ShareAction({ onClick }: ActionProps) {
  const sprintf = useSprintf()
  return <PictureAction label={sprintf('Share')} icon={<Icon name="share" size={26} />} onClick={onClick} />
}

/** What can be done with a picture: a disc with a sign, and its name below. */
const PictureAction = ({ label, icon, onClick }: ActionProps & { label: string; icon: ReactNode }) => (
  <button type="button" className={styles.action} onClick={onClick}>
    <span className={`${CommonStyle.pressable} ${styles.disc}`}>{icon}</span>
    {label}
  </button>
)
