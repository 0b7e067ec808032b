import type { TextKey } from '#/i18n/AppLocalizations'
import { Article } from '#/model/articles/Article'

const statuses: Readonly<Record<string, TextKey>> = {
  FAILED: 'FAILED',
  DELETED: 'DELETED',
  'SHARE-DISABLED': 'SHARE-DISABLED',
  'SHARE-EXPIRED': 'SHARE-EXPIRED',
  'FILE-EXTRACT_FAILED': 'FILE-EXTRACT_FAILED',
}

/** What the card says of an article that isn't ready. A server has many names for being busy. */
export function getStatusText(article: Article): TextKey {
  const known = statuses[article.status]
  return known ?? (Article.isFileProcessStatus(article) ? 'FILE-PROCESSING' : 'PROCESSING')
}

const failures: Readonly<Record<string, TextKey>> = {
  noEnglish: 'There is no English text in it.',
  noStory: 'The hero or the place wasn’t understood. Try other words, or English ones.',
  nothingSaid: 'No English is spoken in it.',
  noListener: 'The server can’t write down recordings. Choose a file of subtitles (SRT, VTT) together with it.',
  noSubtitles: 'There are no English subtitles for this film.',
  serverBusy: 'The server is busy. Try again later.',
}

/** Why an article couldn't be made, where the server says it. */
export const getFailureText = ({ status, failure }: Article): TextKey | undefined =>
  status === 'FAILED' && failure ? failures[failure] : undefined
