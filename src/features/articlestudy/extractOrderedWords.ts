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

/** Those of the learner's words that the article has, as they follow there. */
export function findWordsOfArticle<Item extends { readonly word: string }>(
  sentences: readonly Text[],
  items: readonly Item[],
): readonly Item[] {
  // The first of two spellings stays.
  const byForm = new Map(items.toReversed().map((item) => [normalizeWordForMatch(item.word), item]))
  return [...extractOrderedWords(sentences)].flatMap((form) => byForm.get(form) ?? [])
}
