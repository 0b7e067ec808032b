import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TipsProvider } from '#/model/settings/TipsProvider'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { Pager } from '#/ui/list'
import { FavoriteIcon } from '#/ui/motion'
import { PageViewIndicator, TipsBanner } from '#/ui/panel'
import { useExampleCollection } from '#/views/sentences/useExampleCollection'
import { useSay } from '#/views/voice/useSay'
import { VoiceButton } from '#/views/voice/VoiceButton'
import styles from './ExamplePageView.module.css'
import { ExampleSentence } from './ExampleSentence'
import { useWordInfoDialog } from './WordInfoDialog'

interface ExamplePageViewProps {
  entry: DictionaryEntry
  /**
   * Where the learner is told what can be done with a sentence. Without it there are only the sentences, neither translated
   * nor spoken: a hint for a learner who is still asked for the word.
   */
  tipsScene?: ExampleScene
}

type ExampleScene = 'learningWordExamplePage' | 'playerExamplePage'

/** The example sentences of a word, one at a time. Another word needs another `key`. */
export function ExamplePageView({ entry, tipsScene }: ExamplePageViewProps) {
  const sprintf = useSprintf()
  const [index, setIndex] = useState(0)
  const examples = entry.getGlossaryExamples().filter(({ s }) => s?.trim())
  const draw = (sentence: WordSentenceEntry) =>
    tipsScene ? (
      <SpokenExample entry={entry} sentence={sentence} tipsScene={tipsScene} />
    ) : (
      <ExampleSentence entry={entry} sentence={sentence} isTranslated={false} />
    )
  return (
    <section aria-label={sprintf('Examples')} className={styles.examples}>
      <h3 className={styles.heading}>{sprintf('Examples')}</h3>
      {tipsScene && <Tip scene={tipsScene} />}
      <div className={styles.pages}>
        <Pager count={examples.length} index={index} onIndexChange={setIndex} isAsHighAsPage>
          {(page) => <div className={styles.page}>{examples[page] && draw(examples[page])}</div>}
        </Pager>
      </div>
      {examples.length > 1 && <PageViewIndicator count={examples.length} index={index} />}
    </section>
  )
}

function Tip({ scene }: { scene: ExampleScene }) {
  const sprintf = useSprintf()
  const tips = useService(TipsProvider)
  const isShown = useStore(tips, () => tips.shouldShowTips(scene))
  const [isNeeded] = useState(isShown) // it may fold away, but leaves no gap where it never was
  return isNeeded && <TipsBanner text={isShown ? sprintf(tips.getTipsTextKey(scene)) : null} />
}

interface SpokenExampleProps {
  entry: DictionaryEntry
  sentence: WordSentenceEntry
  tipsScene: ExampleScene
}

/** Said at a tap, and collected at the second one that follows at once; a long press explains one of its words. */
function SpokenExample({ entry, sentence, tipsScene }: SpokenExampleProps) {
  const say = useSay()
  const tips = useService(TipsProvider)
  const showWordInfoDialog = useWordInfoDialog()
  const [isCollected, toggle] = useExampleCollection(entry.word, sentence)
  const [changes, setChanges] = useState(0)
  const source = WordVoiceSource.fromSentence(sentence)
  const play = () => {
    void say(source)
    tips.markDone(tipsScene, 'tap_play')
  }
  const collect = () => {
    setChanges(changes + 1)
    tips.markDone(tipsScene, 'double_tap_collect')
  }
  return (
    // biome-ignore lint/a11y: a larger target for the finger; the buttons in it do the same
    <div
      className={styles.spoken}
      onClick={({ detail }) => {
        if (detail === 2) collect()
        else if (detail < 2) play()
      }}
    >
      {/* biome-ignore lint/a11y: its own tap is enough */}
      <div onClick={(event) => event.stopPropagation()}>
        <FavoriteIcon
          isFavorite={isCollected}
          animationTrigger={changes}
          onAnimationStart={() => void toggle()}
          onTap={collect}
          padding="5px 0"
        />
      </div>
      <div>
        <ExampleSentence entry={entry} sentence={sentence} onLongPress={(word) => void showWordInfoDialog(word)} />
      </div>
      {/* biome-ignore lint/a11y: its own tap is enough */}
      <div onClick={(event) => event.stopPropagation()}>
        <VoiceButton source={source} size={16} />
      </div>
    </div>
  )
}
