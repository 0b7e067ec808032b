import type { Context } from 'hono'
import { type Env, prefersChinese } from '../answers'
import type { ListedArticle } from '../articles/ArticleShelves'
import { publishedLibraries } from './published'
import { close, type Group, type Library, type Shelf } from './Shelf'

/** What a library is called and about, in the learner's language, where there is one. */
export function textsOf(c: Context, { id, name, description }: Library): Pick<Library, 'name' | 'description'> {
  const published = publishedLibraries.get(id)
  if (!published || !prefersChinese(c)) return { name, description }
  return { name: published.nameZh, description: published.descriptionZh }
}

/** The articles of a library or group that this learner may see, in their order. */
export const articlesOf = (c: Context<Env>, { articleIds }: Group): Promise<ListedArticle[]> =>
  c.var.articles.shelves.findAll(c.var.account, articleIds)

/** How many articles of each library or group this learner may see. */
export async function countArticles(c: Context<Env>, items: readonly Group[]): Promise<ReadonlyMap<string, number>> {
  const ids = new Set(items.flatMap(({ articleIds }) => articleIds))
  const seen = new Set((await c.var.articles.shelves.findAll(c.var.account, [...ids])).map(({ id }) => id))
  return new Map(items.map(({ id, articleIds }) => [id, articleIds.filter((article) => seen.has(article)).length]))
}

/** One that this learner may see, or what is left of one that the learner collects. */
export const findLibrary = async (c: Context<Env>, id: string): Promise<Library | undefined> =>
  (await findLibraries(c, [id]))[0]

async function findLibraries(c: Context<Env>, ids: readonly string[]): Promise<Library[]> {
  const { account, libraries, shares } = c.var
  const found = new Map((await libraries.findAll(ids)).map((library) => [library.id, library]))
  const isOthers = [...found.values()].some(({ ownerId }) => ownerId !== account.id)
  const open = isOthers ? await shares.librariesOpenTo(account.id) : new Set()
  const collected = isOthers ? await libraries.list(account.id) : []
  return ids.flatMap((id) => {
    const library = publishedLibraries.get(id) ?? found.get(id)
    if (!library || library.ownerId === account.id || publishedLibraries.has(id) || open.has(id)) return library ?? []
    return collected.includes(id) ? close(library) : []
  })
}

/** Those in the learner's list, in its order. */
export const listLibraries = async (c: Context<Env>): Promise<Library[]> =>
  findLibraries(c, await c.var.libraries.list(c.var.account.id))

/** Puts these among the articles of a library or group. Those that are there already are no failure. */
export async function addArticles<Item extends Group>(
  c: Context<Env>,
  shelf: Shelf<Item>,
  item: Item,
  ids: readonly string[],
) {
  const known = await c.var.articles.shelves.findAll(c.var.account, ids)
  await shelf.addArticles(
    item,
    known.map(({ id }) => id),
  )
  return { success: known.length, failed: ids.length - known.length, total: ids.length }
}

export async function removeArticles<Item extends Group>(shelf: Shelf<Item>, item: Item, ids: readonly string[]) {
  await shelf.removeArticles(item, ids)
  return { success: ids.length, failed: 0, total: ids.length }
}
