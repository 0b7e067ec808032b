import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FeatureSwitchConfig } from '#/model/config/FeatureSwitchConfig'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Toasts } from '#/ui/toast'
import { useExampleCollection } from '#/views/sentences/useExampleCollection'
import { useFavoriteWord } from '#/views/words/useFavoriteWord'
import styles from './CollectButton.module.css'

interface CollectButtonProps {
  /** On whose page it stands. */
  word: string
  sentence: WordSentenceEntry
}

/** Such as "well-known", which belongs to the learner's words. */
const isSingleWord = (text: string) => /^[^\s-]+(-[^\s-]+)?$/.test(text.trim())

/** Collects what stands on a word's page: a single word among the words, anything longer among the sentences. */
export function CollectButton(props: CollectButtonProps) {
  const hasBooks = useStore(useService(FeatureSwitchConfig), (state) => state.glossary)
  if (!hasBooks || !props.sentence.s?.trim()) return null
  return isSingleWord(props.sentence.s) ? <WordButton word={props.sentence.s} /> : <SentenceButton {...props} />
}

function WordButton({ word }: { word: string }) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const [isFavorite, toggle] = useFavoriteWord(word)
  const change = async () => {
    if (!(await toggle())) showToast(sprintf('Operation failed, please try again'))
  }
  return <Pill isCollected={isFavorite} onTap={change} />
}

function SentenceButton({ word, sentence }: CollectButtonProps) {
  const [isCollected, toggle] = useExampleCollection(word, sentence)
  return <Pill isCollected={isCollected} onTap={toggle} />
}

function Pill({ isCollected, onTap }: { isCollected: boolean; onTap: () => Promise<void> }) {
  const sprintf = useSprintf()
  return (
    <button type="button" className={`${styles.button} ${CommonStyle.touchTarget}`} onClick={() => void onTap()}>
      <Icon
        name={isCollected ? 'collect_fill' : 'collect'}
        size={16}
        className={isCollected ? CommonStyle.star : undefined}
      />
      {sprintf(isCollected ? 'Collected' : 'Collect')}
    </button>
  )
}
