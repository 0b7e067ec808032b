import { expect, test, vi } from 'vitest'
import { FakeFiles } from '#/platform/Files'
import { ArticleAssets } from './ArticleAssets'
import { makeArticle } from './testing'

const files = new FakeFiles()

const sentence = { sentence: 'It stopped.', translation: '它停了。', startIndex: 0, endIndex: 11 }
const article = makeArticle({ id: '../a.b', audioUrl: 'https://files.example/1.mp3?v=1.2' })

/** The server's files by address, and what has been fetched of them. */
function setUp() {
  const server = new Map([
    [article.audioUrl, 'sound '.repeat(20)],
    [article.sentencesUrl, JSON.stringify([sentence])],
  ])
  const fetched: string[] = []
  const getFilePath = async (url: string, path: string) => {
    const data = server.get(url)
    if (data === undefined) return undefined
    fetched.push(url)
    await files.write(path, data)
    return { path, isUpdated: true }
  }
  const downloads = {
    getFilePath,
    checkForUpdate: vi.fn(async () => false),
    getFileMetadata: () => undefined,
    remove: (path: string) => files.remove(path),
  }
  files.files.clear()
  return { assets: new ArticleAssets({ downloads, files }), server, fetched, downloads }
}

test('keeps a version in a folder of its own, until there is another one', async () => {
  const { assets, fetched } = setUp()
  expect(await assets.getCachedAudioResource(article)).toBeUndefined()
  const first = await assets.getAudioResource(article)
  expect(first?.path).toMatch(/^documents\/article\/%2E%2E%2Fa%2Eb\/[0-9a-f]{40}\/[0-9a-f]{32}\.mp3$/)
  expect(await assets.getCachedAudioResource(article)).toEqual(first)
  await assets.getAudioResource(article)
  expect(fetched).toHaveLength(1)
  const second = await assets.getAudioResource({ ...article, updateTime: 'later' })
  expect([...files.files.keys()]).toEqual([second?.path])
  await assets.clearCache(article)
  expect(files.files.size).toBe(0)
})

test('fetches sentences that can’t be read once more, and tells when they have changed', async () => {
  const { assets: before, server, fetched, downloads } = setUp()
  expect(await before.getSentences(article)).toMatchObject([sentence])
  const [path = ''] = [...files.files.keys()]
  await files.write(path, 'damaged '.repeat(20))
  const assets = new ArticleAssets({ downloads, files }) // the next start
  expect(await assets.getSentences(article)).toMatchObject([sentence])
  expect(fetched).toHaveLength(2)
  const told = vi.fn()
  assets.onSentencesChange(told)
  const corrected = { ...sentence, sentence: 'It has stopped.' }
  downloads.checkForUpdate.mockImplementationOnce(async () => {
    await files.write(path, JSON.stringify([corrected]))
    return true
  })
  await assets.getSentences(article)
  await expect.poll(() => told.mock.calls).toEqual([[article.id]])
  expect(await assets.getSentences(article)).toMatchObject([corrected])
  server.set(article.sentencesUrl, 'damaged '.repeat(20))
  await assets.clearCache(article)
  expect(await assets.getSentences(article)).toBeUndefined()
  expect(await assets.getSentences({ ...article, sentencesUrl: null })).toBeUndefined()
})

test('sentences that were fetched ahead are there without a network, and are fetched once', async () => {
  const { assets, server, fetched } = setUp()
  await assets.fetchAhead(article)
  await assets.fetchAhead(article)
  server.clear()
  expect(assets.getRecentSentences(article)).toMatchObject([sentence]) // at once
  expect(await assets.getSentences(article)).toMatchObject([sentence])
  expect(fetched).toEqual([article.sentencesUrl])
})

test('new sentences leave the sound alone, which may be playing', async () => {
  const { assets } = setUp()
  const sound = await assets.getAudioResource(article)
  await assets.getSentences(article)
  await assets.fetchAhead({ ...article, updateTime: 'later' })
  expect([...files.files.keys()]).toEqual([sound?.path, expect.stringMatching(/\.json$/)])
})
