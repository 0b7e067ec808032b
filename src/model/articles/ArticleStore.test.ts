import { parse } from 'valibot'
import { expect, test, vi } from 'vitest'
import { openTestDatabases } from '#/data/databases/testing'
import { type Article, articleSchema } from './Article'
import { ArticleStore } from './ArticleStore'

/** Every value is set, so that one without a column is missed. */
const full: Required<Article> = {
  id: '1',
  title: 'The clock',
  enTitle: 'The old clock',
  status: 'DONE',
  failure: 'noEnglish',
  coverImage: 'https://files/1.jpg',
  addTime: '2027-01-01T08:00:00.000Z',
  updateTime: '2027-01-01T08:00:05.000Z',
  audioUrl: 'https://files/1.mp3',
  videoUrl: 'https://files/1.mp4',
  sentencesUrl: 'https://files/1.json',
  subtitleUrl: 'https://files/1.srt',
  audioRevision: '2',
  isFavorite: true,
  author: { id: 'me', name: 'Li', avatar: null },
  shareInfo: {
    id: 's',
    link: 'https://link',
    expired: 7,
    password: null,
    isForward: true,
    learnId: '1',
    albumId: null,
  },
  from: 'local-file',
  fromId: 'abc',
  fromExtra: { mediaType: 'video', mediaRemoteUrl: null, mediaLocalPath: 'documents/media/a.mp4' },
  fileTransfer: {
    localFilePath: 'documents/media/a.mp4',
    progress: 50,
    uploadedBytes: '10',
    totalBytes: '20',
    remoteUrl: null,
    sourceUrl: null,
    customData: { headers: {} },
  },
  order: 3,
  content: 'It stopped.',
  vocabularyLevel: 'B1',
  isRecommended: true,
  audioDuration: 12.5,
  playCount: 4,
}

async function openStore() {
  const { tablesOf } = await openTestDatabases()
  const table = tablesOf('anna').studyArticleTable
  return { table, store: new ArticleStore(table), storeOfNextStart: () => new ArticleStore(table) }
}

test('the next start has the articles as they were, without the passwords of their shares', async () => {
  const { store, storeOfNextStart } = await openStore()
  store.replaceLocal([{ ...full, shareInfo: { ...full.shareInfo, password: 'secret' } } as Article])
  await store.addLocal([{ ...full, id: '2', addTime: '2027-01-02T08:00:00.000Z' }])
  store.merge([{ ...full, id: 'of somebody else' }])
  store.merge([{ ...full, title: 'New' }])
  expect(await storeOfNextStart().readLocal()).toEqual([
    { ...full, id: '2', addTime: '2027-01-02T08:00:00.000Z' },
    { ...full, title: 'New' },
  ])
})

test('news that has been overtaken on its way changes nothing, and the same again tells nobody', async () => {
  const { store } = await openStore()
  await store.addLocal([full])
  const listener = vi.fn()
  store.subscribe(listener)
  store.merge([{ ...full, updateTime: '2027-01-01T08:00:01.000Z', status: 'PROCESSING' }, { ...full }])
  expect(listener).not.toHaveBeenCalled()
  expect(store.get('1')).toBe(full)
  store.merge([{ ...full, playCount: 5 }])
  expect(store.get('1')?.playCount).toBe(5)
})

test('what is on the phone never replaces what the server has said since', async () => {
  const { store, storeOfNextStart } = await openStore()
  await store.addLocal([full])
  const next = storeOfNextStart()
  next.merge([{ ...full, title: 'New' }])
  await next.readLocal()
  expect(next.get('1')?.title).toBe('New')
})

test('reads what the server says of an article, however little', () => {
  const least = { id: '1', status: 'TEXT', addTime: '1', updateTime: '1' }
  expect(parse(articleSchema, { ...least, playCount: 3.9, isRecommended: 'true' })).toMatchObject({
    playCount: 3,
    isRecommended: false,
    isFavorite: false,
    author: null,
    order: 0,
  })
})
