import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { lazyPage, Navigator } from '#/ui/navigator'
import { GrowingSheet } from '#/ui/sheet'

/** What the learner wants to understand. */
export interface AnalysedSentence {
  /** The article; "sentence_" and its id for a sentence that belongs to none. */
  readonly articleId: string
  readonly sentence: string
  /** Its place among the article's sentences, where these are known: then the learner can ask about another one. */
  readonly index?: number
  readonly sentences?: readonly { readonly sentence: string; readonly translation: string | null }[]
}

const SentenceAgentChat = lazyPage(() => import('#/views/chat/SentenceAgentChat'), 'SentenceAgentChat')

/** Opens a talk about a sentence over the page. Ends when it closes. */
export function useSentenceAnalysis() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (sentence: AnalysedSentence): Promise<void> =>
    navigator.open<void>({
      kind: 'popup',
      content: ({ close }) => (
        <GrowingSheet label={sprintf('AI Analysis')} onClose={() => close()}>
          {(grow) => <SentenceAgentChat {...sentence} onGrow={grow} />}
        </GrowingSheet>
      ),
    }).result
}
