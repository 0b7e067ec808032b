/*
 * Replaces the data and sound of articles with content that a test chooses, by answering the
 * page's requests itself.
 */
import type { Page } from '@playwright/test'
import { createSilence } from '../src/platform/createSilence'

/** Gives each article these sentences, and a silence of that length as its sound. */
export async function serveArticle(page: Page, sentences: readonly object[], seconds: number) {
  const sound = Buffer.from(await createSilence(seconds).arrayBuffer())
  await page.route('**/assets-host/articles/**.json', (route) => route.fulfill({ json: sentences }))
  await page.route('**/assets-host/articles/**.mp3', (route) => {
    // Takes the first number of the range and ignores an end: "bytes=100-" gives 100, and 1000
    // bytes of sound are then announced as "bytes 100-999/1000". Without the header, it starts at
    // 0.
    const from = Number(/\d+/.exec(route.request().headers().range ?? '0')?.[0])
    return route.fulfill({
      status: 206,
      body: sound.subarray(from),
      contentType: 'audio/wav',
      headers: { 'accept-ranges': 'bytes', 'content-range': `bytes ${from}-${sound.length - 1}/${sound.length}` },
    })
  })
}
