import type { ArticleSentence } from '#/model/articles/ArticleSentence'

/** An article as plain text: its sentences, and below them their translations. */
export function getFullText(sentences: readonly ArticleSentence[]): string {
  const lines = (texts: readonly string[]) => texts.map((text) => text.trim()).join('\n')
  const text = lines(sentences.map(({ sentence }) => sentence))
  const translation = lines(sentences.map((sentence) => sentence.translation))
  return translation.trim() ? `${text}\n\n${translation}` : text
}
