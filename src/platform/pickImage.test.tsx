/*
 * Drives pickImage over the browser's debugging protocol: the file chooser is intercepted, a real
 * click opens it, and the file is handed to its input only after a garbage collection has run
 * while the choice was pending.
 */
import { expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { pickImage } from './pickImage'

interface Session {
  send(method: string, parameters?: object): Promise<void>
  on(event: string, listener: (details: { backendNodeId: number }) => void): void
}

test('a photo arrives, however long the learner takes for it', async () => {
  const session = cdp() as unknown as Session
  await session.send('Page.enable')
  await session.send('Page.setInterceptFileChooserDialog', { enabled: true })
  const opened = new Promise<{ backendNodeId: number }>((resolve) => session.on('Page.fileChooserOpened', resolve))
  let photo: Promise<File | undefined> | undefined
  document.addEventListener('click', () => (photo = pickImage('camera')), { once: true })
  await userEvent.click(document.body)

  const { backendNodeId } = await opened
  // An input or listener that nothing holds on to could be collected here, and the promise in
  // photo would then never settle.
  await session.send('HeapProfiler.collectGarbage')
  await session.send('DOM.setFileInputFiles', { backendNodeId, files: ['package.json'] })
  expect((await photo)?.name).toBe('package.json')
  await session.send('Page.setInterceptFileChooserDialog', { enabled: false })
})
