import styles from './AppLogo.module.css'

/** The app's logo; it grows and shrinks smoothly to another size. */
export function AppLogo({ size }: { size: number }) {
  return (
    <img
      className={styles.logo}
      src="/assets/images/img_logo.webp"
      alt=""
      draggable={false}
      style={{ inlineSize: size, blockSize: size, borderRadius: size > 65 ? 20 : 10 }}
    />
  )
}
