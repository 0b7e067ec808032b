import { parse } from 'valibot'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Clock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import { ServicesContext } from '#/base/react'
import { ArticleDeck } from '#/model/articleplayer/ArticleDeck'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { articleSchema } from '#/model/articles/Article'
import { ArticlePollingManager } from '#/model/articles/ArticlePollingManager'
import { ArticleStore } from '#/model/articles/ArticleStore'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { createSilence } from '#/platform/createSilence'
import { FileMedia } from '#/platform/FileMedia'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakePreferences, Preferences } from '#/platform/Preferences'
import { Sheets } from '#/ui/sheet'
import { renderStack } from '#/ui/testing/renderStack'
import { Visual } from '#/ui/visual'
import { articleFilm } from '#/views/articles/articleFilm'
import { PlayerLayer } from './PlayerLayer'

/**
 * What the schema needs besides id and title. Both articles go through the real schema, so one
 * that doesn't fit it fails here, before any test has begun.
 */
const record = { status: 'DONE', addTime: '1', updateTime: '1' }
const article = parse(articleSchema, { ...record, id: '1', title: 'A film' })
const other = parse(articleSchema, { ...record, id: '2', title: 'Another one' })

/**
 * The order matters: services are added before the layer is drawn, since it asks for them at once,
 * and home is opened last, because the small player is hidden on other pages.
 */
async function start() {
  const { services, navigator, clock } = await renderStack('The first page')
  const nothing = async () => {}
  // Reads give an empty list and writes are dropped, so no test finds articles that another one
  // has left.
  const table = { getAllData: async () => [], insertList: nothing, replaceAll: nothing, updateList: nothing }
  const store = new ArticleStore({ ...table, removeData: nothing })
  // Subscribes to nothing, and returns the function that ends the subscription. The device so
  // stays resumed and on wifi throughout.
  const off = () => () => {}
  const device = { state: 'resumed', network: 'wifi', onNetwork: off, onState: off } as const
  const media = new FileMedia(device, clock)
  // Registered at once, so that the media are closed also when a later step or check fails.
  onTestFinished(() => media.close())
  const sources = {
    resolve: async () => ({ mode: 'video', key: 'film' }) as const,
    open: async () => createSilence(60), // to the element, it is a film like any other
    keep: nothing,
    giveUpFilm: () => false,
  }
  const player = new ArticlePlayer({
    deck: new ArticleDeck({ media, sources, clock }),
    floor: new SoundFloor(new FakeMediaControls()),
    store,
    repository: {
      getArticles: async () => success({ articles: [], isHaveNext: false, totalCount: 0, lastId: undefined }),
      reportArticlePlayComplete: async () => success({ playCount: 1 }),
    },
    memory: { read: async () => undefined, save: () => {} },
    preferences: new FakePreferences(),
    study: { startSession: () => '', endSession: () => {}, currentSessionId: undefined },
    device,
    clock,
    random: Math.random,
  })
  // Whatever id is asked for, the answer is the first article. The title of the second can only
  // come from the object that is given to `open`.
  const repository = { getStudyArticleById: async () => success(article) }
  services
    .add(Clock, () => clock)
    .add(ArticlePlayer, () => player)
    .add(ArticlePollingManager, () => new ArticlePollingManager({ store, repository, clock, device }))
    .add(ArticleStore, () => store)
    .add(Preferences, () => new FakePreferences())
    .add(Sheets, () => new Sheets(navigator))
  await render(
    <ServicesContext value={services}>
      <PlayerLayer />
    </ServicesContext>,
  )
  await userEvent.click(document.body) // browsers are silent until then
  navigator.open({ content: 'Home', settings: { name: '/home' } })
  return { navigator, player, media }
}

test('a film goes on when its page closes, and the small player comes in its place at home', async () => {
  const { navigator, player, media } = await start()
  // Stands for the article's page: a box of 200 pixels that shows the film. The surface has to
  // take its height from there.
  const study = navigator.open({
    content: (
      <div style={{ blockSize: 200 }}>
        <Visual of={articleFilm} />
      </div>
    ),
  })
  expect(await player.open(article)).toBe(true)
  const height = () => media.surface.clientHeight
  await expect.poll(height).toBe(200)

  // The page goes first, and with it the place where the film was shown. The film then has to last
  // without a page around it.
  study.close()
  await player.switchPlaybackContext('miniPlayer')
  await expect.element(page.getByRole('region', { name: 'Player' })).toBeVisible()
  await expect.poll(height).toBe(1)
  // A media element that is taken out of the document is paused by the browser, so being connected
  // and still playing belong together.
  expect([media.surface.isConnected, media.surface.paused]).toEqual([true, false])
  await page.getByRole('button', { name: 'Pause' }).click()
  await expect.poll(() => media.surface.paused).toBe(true)

  // Opened anew at rest and with an album, because the path that is checked at the end carries
  // both: `isAtRest=true` and the album's id and name.
  await player.open(article, { album: { id: 'films', name: 'Films' }, isPlaying: false })
  await player.switchPlaybackContext('miniPlayer')
  await page.getByRole('button', { name: 'Expand' }).click()
  await expect.element(page.getByRole('region', { name: 'Player' })).not.toHaveAttribute('data-pulled') // by no finger
  await page.getByRole('button', { name: 'A film' }).click()
  // Else what follows in the library would be forgotten.
  expect(navigator.stack.at(-1)?.settings.name).toBe('/article?id=1&isAtRest=true&albumId=films&albumName=Films')
})

test('the small player names and opens what is played now, also when that has followed by itself', async () => {
  const { navigator, player } = await start()
  // The second article is opened over the first, which is then found at index 1 of the queue.
  await player.open(article)
  await player.open(other)
  await player.switchPlaybackContext('miniPlayer')
  await page.getByRole('button', { name: 'Expand' }).click()
  await expect.element(page.getByRole('button', { name: 'Another one' })).toBeVisible()
  // The track changes while the bar is open. It stays open, so the new title can be pressed
  // without expanding it again.
  await player.switchToTrack(1)
  await page.getByRole('button', { name: 'A film' }).click()
  // The end of the pattern keeps an id such as 10 from passing for 1; other parameters may follow.
  expect(navigator.stack.at(-1)?.settings.name).toMatch(/^\/article\?id=1(&|$)/)
})
