import { expect, test } from 'vitest'
import { filmHosts } from '#/data/network/filmHosts'
import { FakeFiles } from '#/platform/Files'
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

const article = makeArticle({ id: 'a' })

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
