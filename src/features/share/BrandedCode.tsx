import { QrCode } from '#/ui/qrcode'
import styles from './BrandedCode.module.css'

/** A code with the app's sign in its middle, as large as its place. */
export const BrandedCode = ({ link }: { link: string }) => (
  <div className={styles.code}>
    <QrCode text={link} label={link} correction="high" />
    <img src="/assets/images/icons/icon.png" alt="" />
  </div>
)
