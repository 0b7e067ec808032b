/*
 * Turns an article and its transcript into plain strings and numbers, which can be sent to the
 * worker that builds the PDF, and names the file. The time is passed in, so the same input gives
 * the same document. Placeholders for missing texts are put in last, after empty sentences have
 * gone and the words have been counted.
 */
import { formatDate } from '#/base/dates/formatDate'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'

/** What the PDF of an article says. */
export interface ArticlePdfDocument {
  readonly title: string
  readonly englishTitle?: string
  readonly facts: readonly string[]
  readonly sentences: readonly { readonly number: number; readonly english: string; readonly translation: string }[]
}

type Titles = Pick<Article, 'title' | 'enTitle'>

/**
 * An apostrophe or hyphen joins one further run of letters at most: "Don’t" is one word,
 * "mother-in-law" counts as two.
 */
const englishWord = /[A-Za-z]+(?:['’-][A-Za-z]+)?/g
/**
 * In UTF-16 units, as length counts them, and without the ".pdf" that follows.
 */
const longestName = 80

export const ArticlePdfDocument = {
  fromArticle(
    article: Titles & Pick<Article, 'from' | 'author' | 'vocabularyLevel'>,
    transcript: readonly Pick<ArticleSentence, 'sentence' | 'translation'>[],
    time: Date,
  ): ArticlePdfDocument {
    const title = article.title?.trim() ?? ''
    const englishTitle = article.enTitle?.trim()
    // Numbers are given before the filter, so they remain the places in the transcript: if the
    // second of three is empty, 1 and 3 are left.
    const texts = transcript
      .map(({ sentence, translation }, index) => ({
        number: index + 1,
        english: sentence.trim(),
        translation: translation.trim(),
      }))
      .filter(({ english, translation }) => english || translation)
    const words = texts.reduce((count, { english }) => count + (english.match(englishWord)?.length ?? 0), 0)
    // The order here is the order in print. A missing or blank value drops its fact, which is why
    // zero words become an empty text and not "0".
    const facts = {
      Generated: formatDate(time, 'yyyy-MM-dd HH:mm'),
      Source: article.from,
      Author: article.author?.name,
      Level: article.vocabularyLevel,
      Words: words > 0 ? String(words) : '',
    }
    return {
      title: title || 'Untitled Article',
      englishTitle: englishTitle && englishTitle !== title ? englishTitle : undefined,
      facts: Object.entries(facts).flatMap(([name, value]) => (value?.trim() ? `${name}: ${value.trim()}` : [])),
      sentences: texts.map(({ number, english, translation }) => ({
        number,
        english: english || '(No English text)',
        translation: translation || '暂无中文翻译',
      })),
    }
  },

  /** A name that every system takes. */
  nameFile({ title, enTitle }: Titles): string {
    // A blank title falls through to the next choice because it is trimmed first. A run of
    // forbidden signs becomes one hyphen, and line breaks are among them, so they must be replaced
    // before other blanks are merged: "The  Red\nKite" gives "The Red-Kite".
    const name = (enTitle?.trim() || title?.trim() || 'tavrino-article')
      .replace(/[\\/:*?"<>|\n\r\t]+/g, '-')
      .replace(/\s+/g, ' ')
      .trim()
    let short = ''
    // Never in the middle of an emoji, which several characters make up.
    for (const { segment } of new Intl.Segmenter().segment(name)) {
      if (short.length + segment.length > longestName) break
      short += segment
    }
    return `${short}.pdf`
  },
}
