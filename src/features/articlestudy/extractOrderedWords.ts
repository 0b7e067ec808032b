import { isEnglishWord, normalizeWordForMatch } from '#/base/text/words'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'

type Text = Pick<ArticleSentence, 'sentence' | 'parts'>

/** Each word of an article once, in the form in which it is compared, in the order of the article. */
export function extractOrderedWords(sentences: readonly Text[]): ReadonlySet<string> {
  const texts = sentences.flatMap(({ sentence, parts }) =>
    parts?.length ? parts.map(({ part }) => part) : sentence.split(/[\s,.\-!?;:]+/),
  )
  return new Set(texts.map(normalizeWordForMatch).filter(isEnglishWord))
}

/**
 * Those of the learner's words that the article has, as they follow there.
 *
 * @param headwords the words under which the learner collects those of the article: "candle" for "candles".
 */
export function findWordsOfArticle<Item extends { readonly word: string }>(
  sentences: readonly Text[],
  items: readonly Item[],
  headwords: ReadonlyMap<string, string> = new Map(),
): readonly Item[] {
  // The first of two spellings stays.
  const byForm = new Map(items.toReversed().map((item) => [normalizeWordForMatch(item.word), item]))
  const find = (form: string) => byForm.get(form) ?? byForm.get(normalizeWordForMatch(headwords.get(form) ?? ''))
  return [...new Set([...extractOrderedWords(sentences)].flatMap((form) => find(form) ?? []))]
}
