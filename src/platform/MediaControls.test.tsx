/*
 * Plays both tabs within one page: a second channel named "sound" hears what the controls post and
 * answers in kind.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { BrowserMediaControls } from './MediaControls'

test('a tab that begins to play silences the others', async () => {
  const controls = new BrowserMediaControls()
  const otherTab = new BroadcastChannel('sound')
  onTestFinished(() => {
    controls.hide()
    otherTab.close()
  })
  const nothing = () => {}
  const pause = vi.fn()
  controls.connect({ play: nothing, pause, stop: nothing, skipToNext: nothing, skipToPrevious: nothing })
  // Listening has to begin before `show`, since a channel keeps no message for a later listener.
  const told = new Promise((resolve) => {
    otherTab.onmessage = resolve
  })
  controls.show({ title: 'The Bridge', album: 'Article' }, true)
  await told
  otherTab.postMessage('begins')
  await expect.poll(() => pause).toHaveBeenCalledOnce()
})
