import { type ReactNode, useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceTranslations } from '#/model/sentences/SentenceTranslations'
import { type VoiceSource, WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon, Icon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { Modal } from '#/ui/page'
import { TextCopier } from '#/ui/toast'
import { VoiceButton } from '#/views/voice/VoiceButton'
import styles from './SentenceActionDialog.module.css'

export interface SentenceActions {
  readonly sentence: string
  /** Fetched when it isn't known. */
  readonly translation?: string | null
  /** How it sounds, where it isn't to be spoken from its text. */
  readonly voice?: VoiceSource
  readonly isCollected: boolean
  /** Collects it, or no longer does. Gets the translation that the learner saw. */
  readonly onCollect: (translation: string | undefined) => void
  /** Takes it apart. */
  readonly onAnalysis?: () => void
}

/** Opens a sentence with what can be done with it: to hear, copy, take apart and collect it. Ends when it closes. */
export function useSentenceActionDialog() {
  const navigator = useService(Navigator)
  const player = useService(WordVoicePlayer)
  return async (actions: SentenceActions) => {
    const before = player.moment
    await navigator.open<void>({
      kind: 'popup',
      content: ({ close }) => <SentenceActionDialog {...actions} onClose={close} />,
    }).result
    player.stopSince(before)
  }
}

function SentenceActionDialog({ sentence, onClose, ...actions }: SentenceActions & { onClose: () => void }) {
  const sprintf = useSprintf()
  const copier = useService(TextCopier)
  const { translation, isTranslating } = useTranslation(sentence, actions.translation)
  /** The dialog closes first, since most actions lead on. */
  const choose = (action: () => void) => () => {
    onClose()
    action()
  }
  return (
    <Modal
      label={sentence}
      barrierColor="var(--dialog-barrier)"
      onTapOutside={() => onClose()}
      className={styles.dialog}
    >
      <div className={styles.texts}>
        <p className={styles.sentence} lang="en" dir="ltr">
          {sentence}
        </p>
        {isTranslating && (
          <Translation>
            <Spinner size={14} />
            {sprintf('Translating...')}
          </Translation>
        )}
        {translation && <Translation>{translation}</Translation>}
      </div>
      <div className={styles.actions}>
        <VoiceButton source={actions.voice ?? WordVoiceSource.fromText(sentence)} />
        <IconButton label={sprintf('Copy')} onClick={choose(() => void copier.toCopyText(sentence))}>
          <Icon name="copy" size={20} />
        </IconButton>
        {actions.onAnalysis && (
          <IconButton label={sprintf('AI Analysis')} onClick={choose(actions.onAnalysis)}>
            <AssetIcon name="ic_study_learning_ai" size={22} />
          </IconButton>
        )}
        <button
          type="button"
          className={`${CommonStyle.pressable} ${styles.collect}`}
          data-collected={actions.isCollected || undefined}
          onClick={choose(() => actions.onCollect(translation))}
        >
          {sprintf(actions.isCollected ? 'Unfavorite' : 'Add to favorites')}
        </button>
      </div>
    </Modal>
  )
}

const Translation = ({ children }: { children: ReactNode }) => (
  <p className={styles.translation} dir="auto">
    {children}
  </p>
)

function useTranslation(sentence: string, known: string | null | undefined) {
  const translations = useService(SentenceTranslations)
  const [translation, setTranslation] = useState(known?.trim() || undefined)
  const [isTranslating, setTranslating] = useState(!translation)
  useEffect(() => {
    if (known?.trim()) return
    let isOpen = true
    void translations.translate(sentence).then((found) => {
      if (!isOpen) return
      setTranslation(found || undefined)
      setTranslating(false)
    })
    return () => {
      isOpen = false
    }
  }, [translations, sentence, known])
  return { translation, isTranslating }
}
