/*
 * Tests the dictionary through a backend that is started anew for each test, with a fresh sign-in.
 * `lookUp` asks for one word and insists on code 200 even when nothing is found, so a missing
 * entry shows as a null result and not as an error.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ask, signIn } from './ask'
import { type Backend, startBackend } from './server'

let backend: Backend
let token: string
beforeEach(async () => {
  backend = await startBackend()
  token = await signIn(backend)
})
afterEach(() => backend.close())

async function lookUp(word: string, language = 'zh-CN', updateTime = '') {
  // Spreading an empty string adds nothing, so without an `updateTime` the query doesn't have the
  // field at all.
  const query = new URLSearchParams({ word, lang: language, ...(updateTime && { updateTime }) })
  const { code, result } = await ask(backend, 'GET', `/v2/word/result?${query}`, { token })
  expect(code).toBe(200)
  return result as Record<string, unknown> | null
}

test('explains what the files for download have, in the language of the question', async () => {
  expect(await lookUp('bequeathed')).toMatchObject({ word: 'bequeath', translation: expect.stringContaining('遗赠') })
  expect(await lookUp('ice cream', 'ja')).toMatchObject({ translation: expect.stringContaining('アイス') })
  expect(await lookUp('go', 'en-US')).toMatchObject({
    word: 'go',
    frq: expect.any(Number),
    translation: expect.stringMatching(/^v\. move/),
  })
  // The word exists, as the lines above show; here it is the `updateTime` that makes the result
  // null. For "blorft" it is the word itself.
  expect(await lookUp('go', 'zh-CN', '1')).toBeNull()
  expect(await lookUp('blorft')).toBeNull()
})

test('knows words that no file of the dictionary has', async () => {
  expect(await lookUp('zorbing')).toMatchObject({ status: 'extra', translation: expect.stringContaining('太空球') })
})
