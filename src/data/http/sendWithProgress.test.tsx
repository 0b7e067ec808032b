/*
 * Uploads a form to the page's own server and compares the answer with that of `fetch`, then
 * breaks an upload off from within its own progress callback.
 */
import { expect, test } from 'vitest'
import { sendWithProgress } from './sendWithProgress'

const form = () => {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(3_000_000)]), 'a.bin')
  return form
}

test('tells how much has left and gives the answer as fetch does', async () => {
  const progress: number[][] = []
  const response = await sendWithProgress(new URL('/upload', location.href), {
    headers: new Headers({ token: 't' }),
    body: form(),
    signal: new AbortController().signal,
    onProgress: (...counts) => progress.push(counts),
  })
  const fetched = await fetch('/upload', { method: 'POST', body: form() })
  expect([response.status, await response.text()]).toEqual([fetched.status, await fetched.text()])
  expect(response.headers.get('date')).not.toBeNull()
  const [sent, total] = progress.at(-1) ?? []
  // The form adds its boundaries and part headers to the 3,000,000 bytes of the file, so the whole
  // is larger than the file.
  expect(sent).toBeGreaterThan(3_000_000)
  expect(sent).toBe(total)
})

test('fails with the reason for which it was broken off', async () => {
  const abort = new AbortController()
  // The first progress event aborts, and the reason given here reaches the caller through
  // `signal.reason`.
  const onProgress = () => abort.abort(new Error('too slow'))
  const sending = sendWithProgress(new URL('/upload', location.href), {
    headers: new Headers(),
    body: form(),
    signal: abort.signal,
    onProgress,
  })
  await expect(sending).rejects.toThrow('too slow')
})
