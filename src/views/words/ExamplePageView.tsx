import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { Pager } from '#/ui/list'
import { PageViewIndicator } from '#/ui/panel'
import { VoiceButton } from '#/views/voice/VoiceButton'
import styles from './ExamplePageView.module.css'
import { ExampleSentence } from './ExampleSentence'
import { useWordInfoDialog } from './WordInfoDialog'

interface ExamplePageViewProps {
  entry: DictionaryEntry
  /** Only the sentences, neither translated nor spoken: a hint for a learner who is still asked for the word. */
  isHint?: boolean
}

/** The example sentences of a word, one at a time. Another word needs another `key`. */
export function ExamplePageView({ entry, isHint = false }: ExamplePageViewProps) {
  const sprintf = useSprintf()
  const [index, setIndex] = useState(0)
  const examples = entry.getGlossaryExamples().filter(({ s }) => s?.trim())
  const draw = (sentence: WordSentenceEntry) =>
    isHint ? (
      <ExampleSentence entry={entry} sentence={sentence} isTranslated={false} />
    ) : (
      <SpokenExample entry={entry} sentence={sentence} />
    )
  return (
    <section aria-label={sprintf('Examples')} className={styles.examples}>
      <h3 className={styles.heading}>{sprintf('Examples')}</h3>
      <Pager count={examples.length} index={index} onIndexChange={setIndex} isAsHighAsPage>
        {(page) => <div className={styles.page}>{examples[page] && draw(examples[page])}</div>}
      </Pager>
      {examples.length > 1 && <PageViewIndicator count={examples.length} index={index} />}
    </section>
  )
}

/** Said at a tap; a long press explains one of its words. Its place in the learner's sentence books is before the text. */
function SpokenExample({ entry, sentence }: { entry: DictionaryEntry; sentence: WordSentenceEntry }) {
  const player = useService(WordVoicePlayer)
  const showWordInfoDialog = useWordInfoDialog()
  const source = WordVoiceSource.fromSentence(sentence)
  return (
    // biome-ignore lint/a11y: a larger target for the finger; the button in it does the same
    <div className={styles.spoken} onClick={() => void player.play(source)}>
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
