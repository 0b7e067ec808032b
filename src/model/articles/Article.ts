import { boolean, type InferOutput, nullish, number, pipe, string, transform, unknown } from 'valibot'
import { jsonObject, maybe, record, wholeNumber } from '#/base/schema'
import { amount } from '#/model/studytime/StudyStats'
import { authorSchema } from './Author'
import { shareSchema } from './ShareModel'

/** What the importers know of the file an article comes from. */
const fromExtraSchema = record({
  mediaType: maybe(string()),
  mediaRemoteUrl: maybe(string()),
  /** The learner's own copy of the film or sound, below the folder "media". */
  mediaLocalPath: maybe(string()),
})

/** How far a file is on its way to the server. */
const fileTransferSchema = record({
  localFilePath: maybe(string()),
  /** Percent. */
  progress: nullish(wholeNumber, 0),
  uploadedBytes: maybe(string()),
  totalBytes: maybe(string()),
  remoteUrl: maybe(string()),
  sourceUrl: maybe(string()),
  customData: maybe(jsonObject),
})

/** A text that the learner studies: spoken or filmed, sentence by sentence. */
export type Article = InferOutput<typeof articleSchema>
export const articleSchema = record({
  id: string(),
  title: maybe(string()),
  enTitle: maybe(string()),
  /** "DONE" when it can be studied; see `Article.isLoadingStatus` and its neighbours. */
  status: string(),
  /** Why it couldn't be made. */
  failure: maybe(string()),
  /** Times of the server. Lists are sorted by them as texts. */
  addTime: string(),
  updateTime: string(),
  audioUrl: maybe(string()),
  videoUrl: maybe(string()),
  /** The file of `articleSentencesSchema`. */
  sentencesUrl: maybe(string()),
  subtitleUrl: maybe(string()),
  audioRevision: maybe(string()),
  isFavorite: nullish(boolean(), false),
  author: maybe(authorSchema),
  shareInfo: maybe(shareSchema),
  /** How it was imported, such as "local-file" or "youtube-url"; empty when it wasn't. */
  from: maybe(string()),
  /** Its id there. */
  fromId: maybe(string()),
  fromExtra: maybe(fromExtraSchema),
  fileTransfer: maybe(fileTransferSchema),
  /** The picture of a film. */
  coverImage: maybe(string()),
  /** Its place in a library or group: the largest comes first. */
  order: nullish(wholeNumber, 0),
  /** The text as the learner gave or changed it. */
  content: maybe(string()),
  vocabularyLevel: maybe(string()),
  isRecommended: nullish(
    pipe(
      unknown(),
      transform((value) => value === true),
    ),
    false,
  ),
  /** Seconds. */
  audioDuration: maybe(number()),
  playCount: amount,
})

/** Somebody else's, of which only the title is left. */
const closedStatuses = ['DELETED', 'SHARE-DISABLED', 'SHARE-EXPIRED']

/** The server is done with such an article, well or badly. */
const finalStatuses = ['DONE', 'FAILED', ...closedStatuses]

export const Article = {
  getFullTitle: ({ title, enTitle }: Article): string => title || enTitle || '',

  /** The learner's own. */
  isCreator: ({ author }: Article, userId: string | undefined): boolean => author !== null && author.id === userId,

  isImportedArticle: ({ from }: Article): boolean => Boolean(from),

  /** Its file is still on the way from this phone; the server doesn't know it yet. */
  isFileProcessStatus: ({ status }: Article): boolean => status.startsWith('FILE-'),

  /** Its author has deleted it or no longer shares it. */
  isClosed: ({ status }: Article): boolean => closedStatuses.includes(status),

  /** Somebody is still working on it. */
  isLoadingStatus: ({ status }: Article): boolean =>
    !finalStatuses.includes(status) && status !== 'FILE-EXTRACT_FAILED',

  isErrorStatus: ({ status }: Article): boolean => status === 'FAILED' || status === 'FILE-EXTRACT_FAILED',

  /** As the phone may keep it: share passwords are asked for again where they are needed. */
  withoutSecrets: (article: Article): Article =>
    article.shareInfo?.password ? { ...article, shareInfo: { ...article.shareInfo, password: null } } : article,

  /** The server is still working on it. */
  isMadeByServer: (article: Article): boolean =>
    !finalStatuses.includes(article.status) && !Article.isFileProcessStatus(article),
}
