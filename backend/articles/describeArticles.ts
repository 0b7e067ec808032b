/*
 * Builds what the app is sent about articles, seen from the account in the request context. Texts,
 * favorites, shares and play counts are first read for the whole list, one after another, and then
 * joined to each article by its id. What is left for each article by itself is the key for its
 * files, its author and the addresses built from its source, revision and owner.
 */
import { extname } from 'node:path'
import type { Context } from 'hono'
import type { Article } from '#/model/articles/Article'
import type { ShareModel } from '#/model/articles/ShareModel'
import type { Env } from '../answers'
import { authorOf } from '../share/authorOf'
import { sharesOf } from '../share/shareOf'
import { sentencesName, soundName } from './ArticleFiles'
import type { ListedArticle, StoredArticle } from './ArticleShelves'
import { published } from './published'
import { titleOf } from './titles'

/** Under which others get what a learner has recorded. */
export const recordingName = 'recording'

type DescribedArticle = Partial<Article> & { id: string }

/**
 * Articles as the app reads them, with what they are to this learner.
 *
 * @param places of those in a library or group: the largest comes first.
 */
export async function describeArticles(
  c: Context<Env>,
  listed: readonly ListedArticle[],
  places?: ReadonlyMap<string, number>,
) {
  const { account, articles } = c.var
  // The result follows the order of these articles. The other lookups are maps by id, so none of
  // them has to keep that order.
  const whole = await articles.shelves.readTexts(listed)
  const favorites = await articles.shelves.favoritesOf(account)
  const shares = await sharesOf(c, 'article', listed)
  const plays = await articles.shelves.countPlays(
    account,
    listed.map(({ id }) => id),
  )
  return Promise.all(
    whole.map((article) =>
      describeWith(c, article, {
        keptSince: favorites.get(article.id),
        playCount: plays.get(article.id) ?? 0,
        order: places?.get(article.id) ?? 0,
        shareInfo: shares.get(article.id) ?? null,
      }),
    ),
  )
}

/**
 * Without places the order is 0. The cast relies on `readTexts` giving back the one article it was
 * handed.
 */
export const describeArticle = async (c: Context<Env>, article: ListedArticle) =>
  (await describeArticles(c, [article]))[0] as DescribedArticle

interface ReaderFacts {
  /**
   * Undefined means that the article is no favorite; `isFavorite` is read from this alone.
   */
  readonly keptSince: Date | undefined
  readonly playCount: number
  readonly order: number
  readonly shareInfo: ShareModel | null
}

async function describeWith(
  c: Context<Env>,
  article: StoredArticle,
  { keptSince, playCount, order, shareInfo }: ReaderFacts,
): Promise<DescribedArticle> {
  const { account, origin } = c.var
  const { id, title, source, revision } = article
  const isOwn = article.ownerId === account.id
  // The key is made for this account and this article together, so an address built for one
  // learner can't be reused for another article or account. Published articles go without one.
  const key = published.has(id) ? '' : `?key=${await c.var.articles.keys.make(account.id, id)}`
  // Null until there is a first revision, so at revision 0 the sentences, the cover and any made
  // sound are all null.
  const file = (name: string) => (revision > 0 ? `${origin}/assets-host/articles/${id}/${name}${key}` : null)
  // The owner gets the uploaded file itself, even at revision 0. Others get it under the common
  // name with its extension kept: "a1.m4a" becomes "recording.m4a", and null before the first
  // revision.
  const recording =
    source.kind !== 'recording'
      ? null
      : isOwn
        ? `${origin}/assets-host/uploads/${source.file}`
        : file(`${recordingName}${extname(source.file)}`)
  const filmPage = source.kind === 'film' ? source.url : null
  return {
    id,
    title: titleOf(c, article),
    enTitle: title,
    status: article.status,
    failure: article.failure,
    addTime: (keptSince ?? article.addedAt).toISOString(), // the same wherever it is seen, or it moves in the learner's lists
    updateTime: article.updatedAt.toISOString(),
    audioUrl: recording ?? file(soundName(article)),
    videoUrl:
      source.kind === 'recording' && source.isFilm ? recording : article.from === 'youtube-url' ? filmPage : null,
    sentencesUrl: file(sentencesName(article)),
    subtitleUrl: null,
    audioRevision: String(revision),
    isFavorite: keptSince !== undefined,
    author: await authorOf(c, article),
    shareInfo,
    from: article.from,
    fromId: article.fromId,
    coverImage: article.picture ? file(article.picture) : null,
    // To others it would name the file on its owner's phone, or lead them to any address.
    fromExtra: isOwn ? (article.fromExtra as Article['fromExtra']) : null,
    order,
    content: article.content,
    vocabularyLevel: article.vocabularyLevel,
    isRecommended: published.has(id),
    audioDuration: article.duration,
    playCount,
  }
}
