import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentencePlaybackSettingsProvider } from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { CheckCircle, IconButton } from '#/ui/controls'
import { AssetIcon, Icon } from '#/ui/icon'
import { ScrollView, type Selection, VirtualList } from '#/ui/list'
import { EmptyView, Spinner, StatusView } from '#/ui/loading'
import { useSay } from '#/views/voice/useSay'
import { useVoicePlayState } from '#/views/voice/VoiceButton'
import { ExplainedText } from '#/views/words/ExplainedText'
import styles from './ArticleKnowledge.module.css'

interface ArticleKnowledgeSentencesProps {
  status: 'loading' | 'ready' | 'failed'
  sentences: readonly UserSentenceBookSentence[]
  selection: Selection
  onAnalyse: (sentence: UserSentenceBookSentence) => void
  onRetry: () => void
}

/** The sentences that the learner has kept of an article. */
export function ArticleKnowledgeSentences(list: ArticleKnowledgeSentencesProps) {
  const { status, sentences, selection, onAnalyse, onRetry } = list
  const sprintf = useSprintf()
  return (
    <ScrollView>
      <StatusView status={status} onRetry={onRetry}>
        {sentences.length === 0 ? (
          <EmptyView
            text={sprintf('No sentences yet')}
            hint={sprintf('Double tap sentence in the article to favorite')}
          />
        ) : (
          <VirtualList items={sentences} keyOf={({ id }) => id}>
            {(sentence) => <SentenceItem sentence={sentence} selection={selection} onAnalyse={onAnalyse} />}
          </VirtualList>
        )}
        <div className={styles.end} />
      </StatusView>
    </ScrollView>
  )
}

type SentenceItemProps = Pick<ArticleKnowledgeSentencesProps, 'selection' | 'onAnalyse'> & {
  sentence: UserSentenceBookSentence
}

/** A tap says the sentence, a long press explains one of its words. */
function SentenceItem({ sentence, selection, onAnalyse }: SentenceItemProps) {
  const sprintf = useSprintf()
  const say = useSay()
  const speed = useStore(useService(SentencePlaybackSettingsProvider), (state) => state.speedMultiplier)
  const [isExpanded, setExpanded] = useState(false)
  const source = WordVoiceSource.fromText(sentence.sentence, { rateMultiplier: Number(speed) })
  const voice = useVoicePlayState(source.key)
  const isChosen = selection.isActive && selection.has(sentence.id)

  const tap = () => (selection.isActive ? selection.toggle(sentence.id) : void say(source))
  return (
    // biome-ignore lint/a11y: a larger target for the finger; the words in it do the same
    <div
      className={styles.sentence}
      data-heard={(!selection.isActive && voice !== 'prepared') || undefined}
      data-chosen={isChosen || undefined}
      onClick={tap}
    >
      {selection.isActive ? (
        <CheckCircle isChosen={isChosen} />
      ) : (
        voice === 'loading' && <Spinner size={16} label={sprintf('Loading...')} />
      )}
      <div className={styles.texts}>
        <ExplainedText text={sentence.sentence} className={styles.text} onTap={tap} />
        {isExpanded && sentence.translation && (
          <p className={styles.translation} dir="auto">
            {sentence.translation}
          </p>
        )}
      </div>
      {!selection.isActive && (
        <IconButton
          label={sprintf('AI Analysis')}
          onClick={(event) => {
            event.stopPropagation()
            onAnalyse(sentence)
          }}
        >
          <AssetIcon name="ic_study_learning_ai" size={22} />
        </IconButton>
      )}
      {!selection.isActive && sentence.translation && (
        <IconButton
          label={sprintf('Show Translation')}
          aria-expanded={isExpanded}
          className={styles.expand}
          onClick={(event) => {
            event.stopPropagation()
            setExpanded(!isExpanded)
          }}
        >
          <Icon name="arrow_right" size={14} />
        </IconButton>
      )}
    </div>
  )
}
