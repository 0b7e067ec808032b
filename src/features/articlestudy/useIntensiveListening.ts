/*
 * Turns the article's sentences into entries of a temporary book, hands them to the sentence
 * player and waits for its result. The index that comes back is looked up in the article's own
 * sentences, so book and article must have the same order and length. The lesson is paused before
 * the player opens and is only moved afterwards, not started.
 */
import { useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Article } from '#/model/articles/Article'
import { type ArticleSentence, toMs } from '#/model/articles/ArticleSentence'
import { findCommonArticleId } from '#/model/sentenceplayer/articleSegments'
import type { SentencePlayerParams, SentencePlayerPopResult } from '#/model/sentences/SentencePlayerParams'
import { createSourcePosition } from '#/model/sentences/SentenceSource'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { startOf } from './ArticleLesson'
import type { Practised } from './Studied'

/** The sentences of an article as those of a book, which nobody keeps. */
function toSentenceBook(article: Article, sentences: readonly ArticleSentence[]): readonly UserSentenceBookSentence[] {
  // One entry for each sentence, with none left out, keeps the indexes equal. The ids are built
  // from article and index: the third sentence of article `a7` is `article_a7_2`.
  return sentences.map(({ sentence, translation, start, end }, sentenceIndex) => ({
    id: `article_${article.id}_${sentenceIndex}`,
    userId: 'article_player',
    userSentenceBookId: `article_${article.id}`,
    sentence,
    translation,
    audioUrl: null,
    sourceType: 'article',
    sourceId: article.id,
    sourcePosition: createSourcePosition({ sentenceIndex, start, end, mediaId: article.id }),
    sourceTitle: Article.getFullTitle(article),
    notes: null,
    createdAt: article.addTime,
    updatedAt: article.updateTime,
  }))
}

/** Opens the sentence player with the whole article. Afterwards the article stands at the sentence that was heard last. */
export function useIntensiveListening({ article, sentences, lesson, place, onReturn }: Practised) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  return async () => {
    if (sentences.length === 0) return showToast(sprintf('No sentence available'))
    lesson.pause()
    const book = toSentenceBook(article, sentences)
    const params: SentencePlayerParams = {
      sentences: book,
      initialIndex: place.state.index,
      sourceMode: findCommonArticleId(book) ? 'article' : 'library',
      articleId: article.id,
      articleTitle: article.title ?? undefined,
      articleEnTitle: article.enTitle ?? undefined,
    }
    const result = await navigator.navigateTo<SentencePlayerPopResult>('/sentence/player', { arguments: params })
    // Without a result the index is -1, which finds no sentence, so the article stays where it
    // was.
    const last = sentences[result?.currentIndex ?? -1]
    if (!isMounted.current || !lesson.isCurrent || !last) return
    const { positionMs } = lesson
    // A position inside the last sentence is kept, both ends included; any other goes to the
    // sentence's start. If it runs from 4000 to 6500 ms, a lesson at 5200 stays there, while one
    // at 9000 goes back to 4000.
    const isThere = positionMs >= startOf(last) && positionMs <= toMs(last.end)
    lesson.seek(isThere ? positionMs : startOf(last))
    onReturn()
  }
}
