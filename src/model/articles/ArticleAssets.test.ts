import { expect, test, vi } from 'vitest'
import { filmHosts } from '#/data/network/filmHosts'
import { FakeFiles } from '#/platform/Files'
import { ArticleAssets } from './ArticleAssets'
import { ArticleMedia } from './ArticleMedia'
import { makeArticle } from './testing'

const files = new FakeFiles()
const youTube = { isReachable: true }
const media = new ArticleMedia({
  config: { serverConfig: { supportVideo: 'mp4,mov', youtubeUrlEnable: true } },
  files,
  youTube: {
    quickCheck: async () => ({ ...youTube, latencyMs: 1, timestamp: 0 }),
    isPermanentlyDegraded: () => false,
    getCachedResult: () => undefined,
  },
  hosts: filmHosts({ TAVRINO_FILM_SITES: 'real', TAVRINO_DOMAIN: '' }, new URL('https://app.example')),
})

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
  return { assets: new ArticleAssets({ downloads, files, media }), server, fetched, downloads }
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
  const { assets, server, fetched, downloads } = setUp()
  expect(await assets.getSentences(article)).toMatchObject([sentence])
  const [path = ''] = [...files.files.keys()]
  await files.write(path, 'damaged '.repeat(20))
  expect(await assets.getSentences(article)).toMatchObject([sentence])
  expect(fetched).toHaveLength(2)
  const told = vi.fn()
  assets.onSentencesChange(told)
  downloads.checkForUpdate.mockResolvedValueOnce(true)
  await assets.getSentences(article)
  await expect.poll(() => told.mock.calls).toEqual([[article.id]])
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

test('the same address is the same source, however it is written', () => {
  const { assets } = setUp()
  const key = (audioUrl: string | null) =>
    assets.getPlaybackSourceKey({ ...article, audioUrl }).replace(/:asset:.*/, '')
  expect(key('HTTPS://Files.Example/a/#top')).toBe(key('https://files.example/a'))
  expect(key('documents\\a.mp3')).toBe(key('documents/a.mp3'))
  expect(key('')).toBe(key(null))
  expect(key('https://files.example/b')).not.toBe(key('https://files.example/a'))
})

const film = {
  from: 'local-file',
  videoUrl: ' ',
  fromExtra: { mediaType: null, mediaRemoteUrl: null, mediaLocalPath: 'documents/media/a.MP4' },
}

test.each([
  ['audio', {}, article.audioUrl],
  ['video', { videoUrl: 'https://films.example/a' }, 'https://films.example/a'],
  ['video', film, 'documents/media/a.MP4'],
  ['audio', { fromExtra: { ...film.fromExtra, mediaLocalPath: 'documents/media/a.mp3' } }, article.audioUrl],
  ['youtube', { from: 'youtube-url', fromId: 'abc' }, 'https://www.youtube.com/watch?v=abc'],
  [
    'bilibili',
    { from: 'bilibili-url', fromId: 'BV1_p2_c3' },
    'https://player.bilibili.com/player.html?bvid=BV1&p=2&high_quality=1&danmaku=0&autoplay=0&cid=3',
  ],
])('plays as %s what is %j', (type, change, url) => {
  const one = { ...article, ...change }
  expect([media.getMediaType(one), media.getMediaUrl(one)]).toEqual([type, url])
})

test.each([
  ['youtube-url', 'a-bcdefgh_1', 'https://www.youtube-nocookie.com/embed/a-bcdefgh_1'],
  ['youtube-url', '../../watch', undefined],
  ['bilibili-url', 'BV1GJ411x7h7_p2_c3', expect.stringContaining('player.html?bvid=BV1GJ411x7h7&p=2')],
  ['bilibili-url', 'BV1GJ411x7h7_p2_c3&x=1', undefined],
])('only what is an id goes into the address of a player: %s %s', (from, fromId, address) => {
  expect(media.getPlayerAddress({ ...article, from, fromId })).toEqual(address)
})

test('plays the sound where the film is out of reach', async () => {
  youTube.isReachable = false
  expect(await media.getEffectiveMediaType({ ...article, from: 'youtube-url', fromId: 'abc' })).toBe('audio')
  expect(await media.getEffectiveMediaType({ ...article, ...film })).toBe('audio')
  await files.write('documents/media/a.MP4', 'film')
  expect(await media.getEffectiveMediaType({ ...article, ...film })).toBe('video')
})
