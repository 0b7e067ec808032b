import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Dialogs } from '#/ui/dialog'
import { AssetIcon, Icon, LineIcon, signs } from '#/ui/icon'
import { SwipeRow } from '#/ui/list'
import { Sheets } from '#/ui/sheet'
import { TextCopier, Toasts } from '#/ui/toast'
import { useCollectionChoice } from '#/views/collections/CollectionPicker'
import { useSentenceAnalysis } from '#/views/sentences/useSentenceAnalysis'
import { ExplainedText } from '#/views/words/ExplainedText'
import { EditSentenceSheet } from './EditSentenceSheet'
import styles from './SentenceListItem.module.css'
import { useSentenceSource } from './useSentenceSource'

interface SentenceListItemProps {
  sentence: UserSentenceBookSentence
  /** Reads it and those after it aloud. */
  onPlay: () => void
}

/** A kept sentence. A long press explains one of its words, a swipe uncovers what changes it. */
export function SentenceListItem({ sentence, onPlay }: SentenceListItemProps) {
  const sprintf = useSprintf()
  const actions = useActions(sentence)
  const showAnalysis = useSentenceAnalysis()
  const goToSource = useSentenceSource(sentence)

  const analyse = () => {
    const { sourceType, sourceId, id } = sentence
    const articleId = sourceType === 'article' && sourceId ? sourceId : `sentence_${id}`
    void showAnalysis({ articleId, sentence: sentence.sentence })
  }
  return (
    <div className={styles.place}>
      <SwipeRow actions={actions} paneShare={0.75}>
        {/* biome-ignore lint/a11y: a larger target for the finger; the words in it do the same */}
        <div className={styles.row} onClick={onPlay}>
          <div className={styles.texts}>
            <ExplainedText text={sentence.sentence} className={styles.sentence} onTap={onPlay} />
            {sentence.translation && (
              <p className={`${CommonStyle.clamped} ${styles.translation}`} dir="auto">
                {sentence.translation}
              </p>
            )}
            <FolderName id={sentence.userSentenceBookId} />
          </div>
          <IconButton
            label={sprintf('Go to Source')}
            className={styles.source}
            disabled={!goToSource}
            onClick={(event) => {
              event.stopPropagation()
              void goToSource?.()
            }}
          >
            <LineIcon path={signs.link} size={20} />
          </IconButton>
          <IconButton
            label={sprintf('AI Analysis')}
            className={styles.analysis}
            onClick={(event) => {
              event.stopPropagation()
              analyse()
            }}
          >
            <AssetIcon name="ic_study_learning_ai" size={22} />
          </IconButton>
        </div>
      </SwipeRow>
    </div>
  )
}

/** Among the sentences of all folders. */
function FolderName({ id }: { id: string }) {
  const sprintf = useSprintf()
  const folders = useService(SentenceCollections)
  const folder = useStore(folders, ({ showAll, books }) => (showAll ? books.find((book) => book.id === id) : undefined))
  return folder && <bdi className={styles.folder}>{getBookDisplayName(folder, sprintf)}</bdi>
}

/** What a swipe uncovers. */
function useActions({ id, sentence, userSentenceBookId, ...record }: UserSentenceBookSentence) {
  const sprintf = useSprintf()
  const provider = useService(SentenceProvider)
  const folders = useService(SentenceCollections)
  const dialogs = useService(Dialogs)
  const sheets = useService(Sheets)
  const copier = useService(TextCopier)
  const { showToast } = useService(Toasts)
  const chooseFolder = useCollectionChoice(folders)

  const move = async () => {
    const target = await chooseFolder(sprintf('Move to Folder'), {
      currentId: userSentenceBookId,
      isCurrentEnabled: false,
      countOf: (book) => (book.id === userSentenceBookId ? 0 : book.sentenceCount),
    })
    if (!target) return
    const isMoved = await provider.moveSentenceToBook(id, target)
    const folder = folders.state.books.find((book) => book.id === target)
    showToast(isMoved ? sprintf('Moved to %s', getBookDisplayName(folder, sprintf)) : sprintf('Failed to move'))
  }
  const edit = () =>
    sheets.showCustomModalBottomSheet<void>(
      ({ close }) => (
        <EditSentenceSheet id={id} sentence={sentence} translation={record.translation ?? ''} onClose={close} />
      ),
      { title: sprintf('Edit Sentence') },
    )
  const remove = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Delete'),
      message: sprintf('Are you sure you want to delete this sentence?'),
      positiveText: sprintf('Delete'),
      negativeText: sprintf('Cancel'),
      isDestructive: true,
    })
    if (isConfirmed && !(await provider.removeSentence(id))) showToast(sprintf('Failed to delete'))
  }
  return [
    {
      label: sprintf('Move'),
      icon: <LineIcon path={signs.intoFolder} size={20} />,
      color: 'var(--collect)',
      onTap: () => void move(),
    },
    {
      label: sprintf('Edit'),
      icon: <Icon name="edit" size={18} />,
      color: 'var(--orange-strong)',
      onTap: () => void edit(),
    },
    {
      label: sprintf('Copy'),
      icon: <Icon name="copy" size={20} />,
      color: 'var(--brand-strong)',
      onTap: () => void copier.toCopyText(sentence),
    },
    {
      label: sprintf('Delete'),
      icon: <Icon name="list_item_delete" size={20} />,
      color: 'var(--error-strong)',
      onTap: () => void remove(),
    },
  ]
}
