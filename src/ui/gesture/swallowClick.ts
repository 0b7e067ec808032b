/** Keeps the click that the finger on the screen is about to make from reaching anything. */
export function swallowClick() {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  window.addEventListener(
    'click',
    (event) => {
      if (event.detail === 0) return // comes from the keyboard or a screen reader
      event.preventDefault()
      event.stopPropagation()
      listening.abort()
    },
    options,
  )
  // The finger that goes down now is still on its way to this listener.
  setTimeout(() => window.addEventListener('pointerdown', () => listening.abort(), options))
}
