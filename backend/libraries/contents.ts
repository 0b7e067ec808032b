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

/** One that this learner may see, or what is left of one that the learner collects. */
export function findLibrary({ var: { account, libraries, shares } }: Context<Env>, id: string): Library | undefined {
  const known = publishedLibraries.get(id) ?? libraries.findOwn(account.id, id)
  const library = known ?? libraries.find(id)
  if (known || !library) return known
  if (shares.openTo(account.id).some(({ itemId }) => itemId === id)) return library
  return libraries.list(account.id).includes(id) ? close(library) : undefined
}

/** The first library of the learner's list that an article is in. */
export const libraryWith = (c: Context<Env>, articleId: string): Library | undefined =>
  c.var.libraries
    .list(c.var.account.id)
    .flatMap((id) => findLibrary(c, id) ?? [])
    .find(({ articleIds }) => articleIds.includes(articleId))

/** Puts these among the articles of a library or group. Those that are there already are no failure. */
export async function addArticles<Item extends Group>(
  c: Context<Env>,
  shelf: Shelf<Item>,
  item: Item,
  ids: readonly string[],
) {
  const known = (await c.var.articles.shelves.findAll(c.var.account, ids)).map(({ id }) => id)
  shelf.change(item, { articleIds: [...new Set([...item.articleIds, ...known])] })
  return { success: known.length, failed: ids.length - known.length, total: ids.length }
}

export function removeArticles<Item extends Group>(shelf: Shelf<Item>, item: Item, ids: readonly string[]) {
  const removed = new Set(ids)
  shelf.change(item, { articleIds: item.articleIds.filter((id) => !removed.has(id)) })
  return { success: ids.length, failed: 0, total: ids.length }
}
