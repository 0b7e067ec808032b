import type { Off } from '#/base/Store'

/**
 * Keeps `--keyboard-height` on the root: how much of the screen's lower part the on-screen keyboard hides. Pages, sheets
 * and toasts make room by it. Called once, at the start.
 */
export function followKeyboard(viewport = window.visualViewport, root = document.documentElement): Off {
  if (!viewport) return () => {}
  const measure = () => {
    const visible = viewport.height * viewport.scale + viewport.offsetTop
    root.style.setProperty('--keyboard-height', `${Math.max(0, Math.round(window.innerHeight - visible))}px`)
  }
  measure()
  viewport.addEventListener('resize', measure)
  viewport.addEventListener('scroll', measure)
  return () => {
    viewport.removeEventListener('resize', measure)
    viewport.removeEventListener('scroll', measure)
  }
}
