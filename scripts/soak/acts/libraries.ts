/*
 * Shares, receives, makes, fills and sorts libraries and groups through the app, and reads them
 * back from the lists of the API. Acts that add something have a `find`, which returns diary
 * names; those that change a setting have a `findValue`, which returns its present value. Several
 * acts put their libraries and groups into the same two lists, so the beginning of a name, such as
 * `Group`, `Order` or `password`, decides whose it is. Where an act needs a library or group to
 * work on, `findOwn` gets it from the server first.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { published } from '../../../backend/articles/published'
import { publishedLibraries } from '../../../backend/libraries/published'
import { dragRow } from '../../../e2e/dragRow'
import type { Trial } from '../Trial'
import { type Acts, askServer, ownOf, readList } from './Act'

/** Libraries and groups, as the API calls them. */
const kinds = ['album', 'article/category'] as const
type Kind = (typeof kinds)[number]

/** Articles to put in order. */
const sorted = [...published.keys()].slice(0, 3)

/** The learner's library or group of this name, which is made first if there is none. */
async function findOwn(trial: Trial, kind: Kind, name: string): Promise<string> {
  // Looking by name first lets an act come back to the same library or group on later runs. It
  // also means that a mere lookup may create one, as `find` of `gather` does when nothing has been
  // gathered yet.
  const known = (await readList(trial, `/v1/learn/${kind}/list`)).find((own) => own.name === name)
  if (known) return known.id
  return ((await askServer(trial, 'POST', `/v1/learn/${kind}/create`, { name })) as { id: string }).id
}

export const libraries: Acts = {
  share: {
    /** Turns the password of a link on or off. */
    async do(phone) {
      const { page, trial } = phone
      const name = `password ${phone.number}`
      await phone.open(`/share/album?id=${await findOwn(trial, 'album', name)}`)
      await page.getByRole('button', { name: 'More' }).click()
      await page.getByRole('menuitem', { name: 'Share settings' }).click()
      const toggle = page.getByRole('switch', { name: 'Share Password' })
      await toggle.click()
      // The switch is read after the tap, so this is the value about to be saved. It is returned
      // further down only once the app confirms the update.
      const isOn = await toggle.isChecked()
      await phone.choose(name, [false, true], async () => {
        await page.getByRole('button', { name: 'Save Settings' }).click()
        await page.getByText('Learning library sharing has been updated.').waitFor()
        return isOn
      })
    },
    async findValue(name, trial) {
      // Undefined says that the name belongs to another act, which is different from false, a
      // password that is off.
      if (!name.startsWith('password ')) return undefined
      const library = (await readList(trial, '/v1/learn/album/list')).find((own) => own.name === name)
      // No library yet, no share settings and no password all count as off.
      return Boolean(library?.shareInfo?.password)
    },
  },
  receive: {
    isOnce: true,
    /** Opens what somebody else shares. */
    async do(phone) {
      // Phones with an even number choose among places 0, 2, 4 and 6, the odd ones among 1, 3, 5
      // and 7. A phone may draw the same library again, hence `isOnce`.
      const id = ownOf(phone, [...publishedLibraries.keys()].slice(0, 8))
      await phone.make([`received ${id}`], async () => {
        // The inner link has a question mark and an equals sign of its own, so it is encoded to
        // arrive as one parameter.
        await phone.open(`/?link=${encodeURIComponent(`tavrino://album?shareid=${id}`)}`)
        await phone.page.getByRole('button', { name: 'UnFavorite' }).waitFor()
      })
    },
    async find(trial) {
      const libraries = await readList(trial, '/v1/learn/album/list')
      // The learner's own libraries are in this list too, and are left out because their ids
      // aren't among the published ones.
      return libraries.flatMap(({ id }) => (publishedLibraries.has(id) ? `received ${id}` : []))
    },
  },
  group: {
    async do(phone) {
      const { page } = phone
      const name = `Group ${phone.trial.diary.next('made Group')}`
      const main = await phone.open('/articleCategories')
      await page.getByRole('button', { name: 'Add', exact: true }).click()
      await page.getByRole('textbox', { name: 'Enter group name' }).fill(name)
      await phone.make([`made ${name}`], async () => {
        await page.getByRole('button', { name: 'Done' }).click()
        await main.getByRole('listitem').filter({ hasText: name }).waitFor()
      })
    },
    async find(trial) {
      const groups = await readList(trial, '/v1/learn/article/category/list')
      // `Gathered` and `Order article/category 0` are groups as well, but don't begin with
      // `Group`.
      return groups.flatMap(({ name }) => (name.startsWith('Group') ? `made ${name}` : []))
    },
  },
  library: {
    async do(phone) {
      const { page } = phone
      const name = `Library ${phone.trial.diary.next('made Library')}`
      await phone.open('/editAlbum')
      await page.getByRole('textbox', { name: 'Name' }).fill(name)
      await page.getByRole('textbox', { name: 'Description' }).fill('Mine')
      await phone.make([`made ${name}`], async () => {
        await page.getByRole('button', { name: 'Done' }).click()
        await page.getByRole('heading', { name: 'Add Your First Article' }).waitFor()
      })
    },
    async find(trial) {
      const albums = await readList(trial, '/v1/learn/album/list')
      // Leaves out the libraries that `share` and `order` work on.
      return albums.flatMap(({ name }) => (name.startsWith('Library') ? `made ${name}` : []))
    },
  },
  gather: {
    isOnce: true,
    /** Puts an article into a group. */
    async do(phone) {
      const { page } = phone
      const id = await findOwn(phone.trial, 'article/category', 'Gathered')
      await phone.open(`/selectArticles?kind=category&id=${id}&name=Gathered`)
      const article = page.getByRole('checkbox').first()
      // Read before the article is added, while its row is still on the screen. The label has to
      // be the plain title, since `find` builds the name from that.
      const name = `gathered ${await article.getAttribute('aria-label')}`
      await article.check()
      await phone.make([name], async () => {
        await page.getByRole('button', { name: 'Add (1)' }).click()
        await page.getByText('Added 1 article').waitFor()
      })
    },
    async find(trial) {
      const id = await findOwn(trial, 'article/category', 'Gathered')
      const articles = await readList(trial, `/v4/learn/article/list?source=playlist&categoryId=${id}`)
      return articles.map(({ title }) => `gathered ${title}`)
    },
  },
  order: {
    /** Puts the first article of a library or group behind the others. */
    async do(phone) {
      const { page, trial } = phone
      const kind = trial.random.oneOf(kinds)
      // With the kind and the phone's number in it, as in `Order album 1`, no two phones sort the
      // same list.
      const name = `Order ${kind} ${phone.number}`
      const id = await findOwn(trial, kind, name)
      const isAlbum = kind === 'album'
      // The articles are put in through the server, because the act is about their order and not
      // about adding them.
      await (isAlbum
        ? askServer(trial, 'POST', '/v2/learn/album/articles/add', { albumId: id, articleIds: sorted })
        : askServer(trial, 'POST', '/v2/learn/article/favorite', { categoryId: id, articleIds: sorted }))
      await phone.open(`/${isAlbum ? 'album' : 'articleCategory'}?id=${id}`)
      const rows = page.getByRole('main').last().getByRole('listitem')
      const readOrder = async () => {
        const texts = await rows.allInnerTexts()
        // Turns the rows into their places in `sorted`, so three titles read from top to bottom
        // become `0,1,2`. A row that matches none of them gives -1.
        return texts.map((text) => sorted.findIndex((id) => text.includes(published.get(id)?.title ?? ''))).join()
      }
      // Reading the texts doesn't wait for rows, so the last one has to be there first.
      await rows.nth(sorted.length - 1).waitFor()
      const before = await readOrder()
      await page.getByRole('button', { name: 'Select and sort' }).click()
      await dragRow(page, rows.first(), rows.last())
      // The order is either the old one or the one with the first article at the end: from
      // `0,1,2`, `slice(2)` leaves `1,2` and `before[0]` is `0`, which makes `1,2,0`. This relies
      // on places of one digit.
      await phone.choose(name, [before, `${before.slice(2)},${before[0]}`], async () => {
        // Waiting begins before the tap, or a quick answer could be missed.
        const isSaved = page.waitForResponse(/\/article\/order$/)
        await page.getByRole('button', { name: 'Done' }).click()
        await isSaved
        await wait(300) // what is refused goes back
        // The screen is read again instead of assuming success, so a refused change is noted as
        // the old order.
        return readOrder()
      })
    },
    async findValue(name, trial) {
      if (!name.startsWith('Order')) return undefined
      // `Order album 1` has the word between spaces; `Order article/category 1` doesn't.
      const kind = name.includes(' album ') ? 'album' : 'article/category'
      const found = (await readList(trial, `/v1/learn/${kind}/list`)).find((own) => own.name === name)
      if (!found) return undefined
      const parent = `${kind === 'album' ? 'albumId' : 'categoryId'}=${found.id}`
      const articles = await readList(trial, `/v4/learn/article/list?sortBy=order&sortOrder=desc&${parent}`)
      // Gives the same form as `readOrder`, such as `1,2,0`, so that the two can be compared as
      // text.
      return articles.map(({ id }) => sorted.indexOf(id)).join()
    },
  },
}
