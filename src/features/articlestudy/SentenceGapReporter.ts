import type { Services } from '#/base/Services'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { AppPackageInfo } from '#/model/config/AppPackageInfo'
import { SensorsAnalyticsService } from '#/model/telemetry/SensorsAnalyticsService'
import type { LessonMode } from './ArticleLesson'

type Gap = { readonly gapMs: number } | { readonly reason: 'empty_next_parts' | 'missing_first_part' | 'negative_gap' }

/** So many events of each kind tell enough of an article. */
const limit = 100

/** A letter or digit; signs that only other scripts have count as spoken, too. */
const isSpoken = (text: string) => /[0-9A-Za-z\u0080-\u{10ffff}]/u.test(text.trim())

/** The silence between a sentence and the first word of the next one. */
export function measureGap(previous: ArticleSentence, next: ArticleSentence): Gap {
  if (!next.parts?.length) return { reason: 'empty_next_parts' }
  const first = next.parts.find(({ part }) => isSpoken(part))
  if (!first) return { reason: 'missing_first_part' }
  const gap = (first.start - previous.end) * 1000
  const gapMs = Math.sign(gap) * Math.round(Math.abs(gap)) + 0 // never -0
  return gapMs < 0 ? { reason: 'negative_gap' } : { gapMs }
}

/**
 * Tells the makers how well the times of an article fit its sound, each step from a sentence to the next one once. Made anew
 * for each visit of a page.
 */
export class SentenceGapReporter {
  static open = ({ get }: Services, articleId: string) =>
    new SentenceGapReporter(get(SensorsAnalyticsService), articleId)

  readonly #told = new Set<string>()
  readonly #counts = { sentence_gap: 0, sentence_gap_skipped: 0 }

  constructor(
    private readonly analytics: Pick<SensorsAnalyticsService, 'track'>,
    private readonly articleId: string,
  ) {}

  /** The voice has come from one sentence to another. Jumps tell nothing. */
  reportSentenceGapTransition(
    sentences: readonly ArticleSentence[],
    from: number,
    to: number,
    mode: LessonMode = 'normal',
  ) {
    const [previous, next] = [sentences[from], sentences[to]]
    if (to !== from + 1 || !previous || !next) return
    const gap = measureGap(previous, next)
    const event = 'gapMs' in gap ? 'sentence_gap' : 'sentence_gap_skipped'
    const step = `${mode}|${from}|${to}`
    if (this.#told.has(step) || this.#counts[event] >= limit) return
    this.#told.add(step)
    this.#counts[event]++
    this.analytics.track(`learning_article.${event}`, {
      articleId: this.articleId,
      sentenceIndex: `${from}->${to}`,
      mode,
      appVersion: AppPackageInfo.appVersion,
      platform: 'android',
      ...gap,
    })
  }
}
