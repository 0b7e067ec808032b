import { type RefObject, useEffect, useRef, useState } from 'react'
import { useLatest, useService, useServices } from '#/base/react'
import { DictationRecords } from '#/model/sentenceplayer/DictationRecords'
import { DictationRun } from '#/model/sentenceplayer/DictationRun'
import type { SentencePlaybackSession } from '#/model/sentenceplayer/SentencePlaybackSession'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import { AppRatingPromptService } from '#/model/telemetry/AppRatingPromptService'
import { SentenceDictationSettings } from '#/model/typing/SentenceDictationSettings'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { useSentRecords } from '#/views/typing/useSentRecords'
import { SentenceDictationResultPage } from './SentenceDictationResultPage'

/** What the cards of a dictation need of their page. It stays the same, so that they needn't be drawn again. */
export interface Writing {
  readonly settings: SentenceDictationSettings
  /** The one field of the page. */
  readonly field: RefObject<HTMLInputElement | null>
  /** The keys go to this exercise from now on. */
  borrowField(writer: WordTypingController): void
  /** The last letter is written. */
  count(index: number, writer: WordTypingController): void
  /** The learner has seen it, and goes on. */
  complete(index: number, writer: WordTypingController): void
}

/** The dictations of a page, from the first key to the result. */
export function useDictation({ sentences, articleTitle }: SentencePlayerParams, session: SentencePlaybackSession) {
  const services = useServices()
  const navigator = useService(Navigator)
  const records = useService(DictationRecords)
  const isOnTop = useIsOnTop()
  const field = useRef<HTMLInputElement>(null)
  const [writer, borrowField] = useState<WordTypingController>()
  const [run, setRun] = useState(() => new DictationRun())
  useSentRecords(records)
  useEffect(() => {
    if (writer) field.current?.focus({ preventScroll: true })
  }, [writer])

  const showResult = () => {
    const title = articleTitle || sentences[0]?.sourceTitle || ''
    return navigator.pushNewPage(<SentenceDictationResultPage articleTitle={title} {...run.result} />)
  }
  const count = (index: number, writer: WordTypingController) => {
    const sentence = sentences[index]
    if (!sentence) return
    const { mistakeCharPositions: mistakePositions } = writer
    const { practiceTimeInSeconds: practiceSeconds } = writer.getStatistics()
    run.count(index, sentence.sentence, mistakePositions, practiceSeconds)
    void records.add({ sentence, mistakePositions, practiceSeconds, runId: run.id })
  }
  const complete = async (index: number, writer: WordTypingController) => {
    if (!isOnTop() || !session.isInSight(index)) return // the learner has gone on already
    if (index < sentences.length - 1) return session.nextAfterDictation()
    const { sourceType, sourceId } = sentences[index] ?? {}
    if (sourceType === 'article' && sourceId) void services.get(AppRatingPromptService).recordArticleCompleted(sourceId)
    await showResult()
    writer.reset()
  }

  const latest = useLatest({ count, complete })
  const [writing] = useState<Writing>(() => ({
    settings: SentenceDictationSettings.open(services),
    field,
    borrowField,
    count: (...written) => latest.current.count(...written),
    complete: (...written) => void latest.current.complete(...written),
  }))
  return { writing, writer, showResult, begin: () => setRun(new DictationRun()) }
}
