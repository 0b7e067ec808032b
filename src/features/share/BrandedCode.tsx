import { QrCode } from '#/ui/qrcode'
import styles from './BrandedCode.module.css'

interface BrandedCodeProps {
  link: string
  /** More of it makes a long link so fine that scanners take the sign for a part of the code. */
  correction?: 'medium' | 'high'
}

/** A code with the app's sign in its middle, as large as its place. */
export const BrandedCode = ({ link, correction = 'medium' }: BrandedCodeProps) => (
  <div className={styles.code}>
    <QrCode text={link} label={link} correction={correction} />
    <img src="/assets/images/icons/icon.png" alt="" />
  </div>
)
