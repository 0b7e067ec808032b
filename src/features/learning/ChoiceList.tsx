import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Question, WordLearningSession } from '#/model/learning/WordLearningSession'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { WordDescriptionView } from '#/views/words/WordDescriptionView'
import { Answers } from './Answers'
import styles from './ChoiceList.module.css'

interface ChoiceListProps {
  session: WordLearningSession
  question: Question
}

/** Definitions, one of which is the word's. After the answer the right one shows green, a wrong pick red. */
export function ChoiceList({ session, question }: ChoiceListProps) {
  const sprintf = useSprintf()
  const chosen = useStore(session, (state) => state.chosen)
  return (
    <Answers className={styles.choices}>
      <p className={styles.title}>
        <Icon name="hint" size={15} />
        {sprintf('Choose the correct definition')}
      </p>
      {question.choices.map((choice, index) => (
        <button
          key={choice.word}
          type="button"
          className={`${CommonStyle.pressable} ${styles.choice}`}
          data-judged={!chosen ? undefined : choice.correct ? 'right' : choice === chosen ? 'wrong' : undefined}
          onClick={() => session.choose(index)}
        >
          <WordDescriptionView text={choice.definition} />
        </button>
      ))}
    </Answers>
  )
}
