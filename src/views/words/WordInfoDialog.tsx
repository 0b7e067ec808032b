import { useState } from 'react'
import { useService } from '#/base/react'
import { isEnglishWord, removeForeignLetters, stripPunctuation } from '#/base/text/words'
import { useSprintf } from '#/i18n/react'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { WordDetails } from '#/model/words/WordDetails'
import { WordRepository } from '#/model/words/WordRepository'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { CollectibleWordHeader } from './CollectibleWordHeader'
import { navigateToWordPage } from './navigateToWordPage'
import { useWordDetails } from './useWordDetails'
import { WordDescriptionView } from './WordDescriptionView'
import styles from './WordInfoDialog.module.css'
import { WordStatusView } from './WordStatusView'

/**
 * Explains a word of any text in a sheet above it, and says it. Ends when the sheet is closed:
 *
 *     const showWordInfoDialog = useWordInfoDialog()
 *     <InteractivePlusText text={sentence} onTap={(word) => void showWordInfoDialog(word)} />
 */
export function useWordInfoDialog() {
  const sheets = useService(Sheets)
  const player = useService(WordVoicePlayer)
  return async (text: string, colors: { backgroundColor?: string; barrierColor?: string } = {}) => {
    if (!isEnglishWord(text)) return
    const word = stripPunctuation(removeForeignLetters(text)) // Chinese is written without blanks around it
    const content = ({ close }: { close: () => void }) => <WordInfoDialog word={word} onClose={close} />
    const before = player.moment
    await sheets.showCustomModalBottomSheet(content, { label: word, ...colors })
    player.stopSince(before)
  }
}

function WordInfoDialog({ word, onClose }: { word: string; onClose: () => void }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const repository = useService(WordRepository)
  const [details] = useState(() => new WordDetails(word, repository))
  const { status, entry, message, retry } = useWordDetails(details)
  return (
    <div className={styles.dialog}>
      <DatabasesView>
        {entry.dictId ? (
          <>
            <CollectibleWordHeader word={word} entry={entry} isAutoPlay />
            <WordDescriptionView text={entry.getDefinition()} />
            <button
              type="button"
              className={`${CommonStyle.pressable} ${styles.link}`}
              onClick={() => {
                onClose()
                navigateToWordPage(navigator, entry.word)
              }}
            >
              {`${sprintf('See Definition')} >`}
            </button>
          </>
        ) : (
          <>
            {status !== 'loading' && <h1 className={styles.word}>{word}</h1>}
            <WordStatusView status={status} message={message} onRetry={retry} />
          </>
        )}
      </DatabasesView>
    </div>
  )
}
