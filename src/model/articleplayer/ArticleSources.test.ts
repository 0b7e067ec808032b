import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { Article } from '#/model/articles/Article'
import { makeArticle } from '#/model/articles/testing'
import { FakeFiles } from '#/platform/Files'
import { ArticleSources } from './ArticleSources'

const film = 'https://files/film.mp4'

test.each([
  ['its sound alone, where that is a file of its own', 'https://files/film.mp3', 'audioFallback'],
  ['the film itself, where it has no other sound, so that nothing is loaded anew', film, 'video'],
])('away from its page, a film goes on as %s', async (_, audioUrl, mode) => {
  const type = async () => 'video' as const
  const media = {
    getMediaType: () => 'video' as const,
    getEffectiveMediaType: type,
    getMediaUrl: () => film,
    isOnlyWatched: () => false,
  }
  const sources = new ArticleSources(media as never, {} as never, {} as never, new FakeClock())
  const article = makeArticle({ id: 'a', audioUrl, videoUrl: film })
  const onPage = await sources.resolve(article, 'detail')
  const away = await sources.resolve(article, 'miniPlayer')
  expect([onPage.mode, away.mode]).toEqual(['video', mode])
  expect(away.key === onPage.key).toBe(mode === 'video')
  const readAnew = await sources.resolve({ ...article, audioRevision: 'other' }, 'detail')
  expect(readAnew.key).toBe(onPage.key)
})

test('a film that came from this phone is played from there', async () => {
  const files = new FakeFiles()
  await files.write('mine.mp4', 'film')
  const getOriginal = async ({ id }: Article) => (id === 'mine' ? 'mine.mp4' : undefined)
  const media = { getMediaUrl: () => film }
  const sources = new ArticleSources(media as never, { getOriginal } as never, files, new FakeClock())
  const open = (id: string) => sources.open(makeArticle({ id }), { mode: 'video', key: film })
  expect([await open('mine'), await open('theirs')]).toEqual([await files.read('mine.mp4'), film])
})
