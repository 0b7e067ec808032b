import { useService, useStore } from '#/base/react'
import styles from './ToastHost.module.css'
import { Toasts } from './Toasts'

const places = ['top', 'center', 'bottom'] as const

/** Draws the toasts over all pages: the last thing in the root view. */
export function ToastHost() {
  const toasts = useStore(useService(Toasts), (state) => state.toasts)
  return (
    <div className={styles.host} role="status">
      {places.map((place) => (
        <div key={place} className={styles.place} data-align={place}>
          {toasts
            .filter(({ position }) => position.align === place)
            .map((toast) => (
              // The box reads from left to right in every language; what it says keeps its own direction.
              <p
                key={toast.id}
                dir="ltr"
                className={styles.toast}
                style={{ translate: `0 ${toast.position.offset ?? 0}px` }}
                data-leaving={toast.isLeaving || undefined}
              >
                <bdi>{toast.message}</bdi>
              </p>
            ))}
        </div>
      ))}
    </div>
  )
}
