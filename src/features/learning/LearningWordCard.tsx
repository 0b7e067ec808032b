import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { answersToLearn } from '#/model/learning/applyAnswer'
import { learningResults } from '#/model/learning/LearningStatus'
import type { Question, WordLearningSession } from '#/model/learning/WordLearningSession'
import type { TypingDictationSettings } from '#/model/typing/TypingDictationSettings'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { ExamplePageView } from '#/views/words/ExamplePageView'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { WordDescriptionView } from '#/views/words/WordDescriptionView'
import { WordPhoneticView } from '#/views/words/WordPhoneticView'
import { WordToggleWidget } from '#/views/words/WordToggleWidget'
import { ActionButton, ActionButtons } from './ActionButtons'
import { ChoiceList } from './ChoiceList'
import styles from './LearningWordCard.module.css'
import { TypingQuestion } from './TypingQuestion'

interface LearningWordCardProps {
  session: WordLearningSession
  question: Question
  dictationSettings: TypingDictationSettings
}

/** One question: the word as it is asked, then what there is to know of it. Another question needs another `key`. */
export function LearningWordCard({ session, question, dictationSettings }: LearningWordCardProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const isAnswered = useStore(session, ({ status }) => status === 'details')
  const { task, entry, mode, isVerification } = question
  if (!entry) return <p className={styles.loading}>{sprintf('Loading...')}</p>

  const prompt = isVerification && !isAnswered && (
    <p className={styles.prompt}>
      <Icon name="markAsFamiliar" size={14} />
      {sprintf('Answer correctly without hints to mark familiar.')}
    </p>
  )
  if (mode === 'typing' && !isAnswered)
    return (
      <div className={styles.card}>
        {prompt}
        <TypingQuestion session={session} question={question} dictationSettings={dictationSettings} />
      </div>
    )
  const isKnown = entry.dictId !== ''
  const isChoice = mode === 'multipleChoice' && !isAnswered
  return (
    <div className={styles.card}>
      <div className={`${styles.content} ${CommonStyle.softEdges}`}>
        {prompt}
        <Headword session={session} word={task.word} entry={entry} isNew={task.type === 'learn'} />
        {isKnown && !isChoice && (
          <>
            <section className={styles.panel} aria-label={sprintf('Explain')}>
              <h3 className={styles.heading}>{sprintf('Explain')}</h3>
              {isAnswered ? (
                <div className={styles.definition}>
                  <WordDescriptionView text={entry.getDefinition()} />
                </div>
              ) : (
                <p className={styles.hidden}>{sprintf('Shown after your answer')}</p>
              )}
            </section>
            {entry.hasExamples() && (
              <div className={styles.panel}>
                <ExamplePageView
                  key={String(isAnswered)}
                  entry={entry}
                  tipsScene={isAnswered ? 'learningWordExamplePage' : undefined}
                />
              </div>
            )}
          </>
        )}
        {isAnswered && isKnown && (
          <Button variant="text" className={styles.link} onClick={() => navigateToWordPage(navigator, task.word)}>
            {sprintf('See Definition')}
          </Button>
        )}
        {isChoice && <ChoiceList session={session} question={question} />}
        {!isKnown && (
          <div className={styles.unknown}>
            {sprintf('No Data')}
            {!isAnswered && (
              <Button variant="text" onClick={() => session.retry()}>
                {sprintf('Retry')}
              </Button>
            )}
          </div>
        )}
      </div>
      <AnswerButtons key={String(isAnswered)} session={session} question={question} isAnswered={isAnswered} />
    </div>
  )
}

interface HeadwordProps {
  session: WordLearningSession
  word: string
  entry: DictionaryEntry
  isNew: boolean
}

function Headword({ session, word, entry, isNew }: HeadwordProps) {
  const isEntry = word.toLowerCase() === entry.word.toLowerCase()
  return (
    <header className={styles.header} lang="en">
      <div className={styles.line}>
        <h2 className={styles.word}>
          <WordToggleWidget word={word} syllable={isEntry ? entry.syllable : null} />
        </h2>
        {isNew && <LearningMarks session={session} />}
      </div>
      <WordPhoneticView
        word={word}
        phonetic={isEntry ? entry.phonetic : []}
        isAutoPlay
        showSingleItem
        className={styles.phonetic}
      />
    </header>
  )
}

/** How often a new word was known: a dot for each time, a tick when that is enough. */
function LearningMarks({ session }: { session: WordLearningSession }) {
  const count = useStore(session, ({ correctCount }) => correctCount)
  const [before] = useState(count)
  return (
    <span className={styles.marks} role="img" aria-label={`${Math.min(count, answersToLearn)}/${answersToLearn}`}>
      {count >= answersToLearn ? (
        <Icon name="word_learning_done" size={18} />
      ) : (
        <span className={styles.dots}>
          {Array.from({ length: answersToLearn }, (_, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
            <span key={at} className={styles.dot} data-done={at < count || undefined} />
          ))}
        </span>
      )}
      {count > before && <span className={styles.praise}>{`👍 ${count}`}</span>}
    </span>
  )
}

interface AnswerButtonsProps {
  session: WordLearningSession
  question: Question
  isAnswered: boolean
}

function AnswerButtons({ session, question, isAnswered }: AnswerButtonsProps) {
  const sprintf = useSprintf()
  const { wrong, partly, correct } = learningResults
  if (isAnswered)
    return (
      <ActionButtons>
        {session.canMarkWrong && (
          <ActionButton label={sprintf('Mark Wrong')} tone="bad" keys="← J" onClick={() => session.markWrong()} />
        )}
        <ActionButton label={sprintf('Next Word')} tone="next" keys="→ K  ⏎" onClick={() => session.goOn()} />
      </ActionButtons>
    )
  if (question.mode === 'multipleChoice')
    return (
      <ActionButtons>
        <ActionButton label={sprintf('Show Answer')} tone="good" onClick={() => session.showAnswer()} />
      </ActionButtons>
    )
  const isReview = question.task.type === 'review'
  return (
    <div className={styles.answers}>
      {isReview && (
        <p className={styles.advice}>
          {sprintf("Remember instantly, choose 'Know'\nRemember after thinking, choose 'Vague'")}
        </p>
      )}
      <ActionButtons>
        <ActionButton
          label={sprintf(isReview ? 'Forgot' : 'Not Know')}
          tone="bad"
          keys="← J"
          onClick={() => session.answer(wrong)}
        />
        {isReview && (
          <ActionButton label={sprintf('Vague')} tone="fair" keys="↓ H" onClick={() => session.answer(partly)} />
        )}
        <ActionButton label={sprintf('Know')} tone="good" keys="→ K" onClick={() => session.answer(correct)} />
      </ActionButtons>
    </div>
  )
}
