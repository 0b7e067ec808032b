import { useEffect } from 'react'
import { useAfterDrawing, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { SentenceCollections } from '#/model/sentences/SentenceCollections'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon, Icon, LineIcon, signs } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { useSilenceAtEnd } from '#/views/voice/useSilenceAtEnd'
import styles from './SentenceLibraryPage.module.css'
import { SentenceList } from './SentenceList'
import { useFolderSheet } from './useFolderSheet'

/** The sentences of a folder, or of all folders: to find, to hear and to change. */
export function SentenceLibraryPage({ showBackButton }: { showBackButton: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const provider = useService(SentenceProvider)
  const sentences = useStore(provider, (state) => state.items)
  const { current, showAll } = useStore(useService(SentenceCollections), (state) => state)
  const showFolders = useFolderSheet()
  useSilenceAtEnd()
  const isDrawn = useAfterDrawing(true)
  useEffect(() => {
    if (isDrawn) void provider.open() // which takes a while with thousands
  }, [provider, isDrawn])

  const play = (sentences: readonly UserSentenceBookSentence[], initialIndex?: number) => {
    const { id: bookId, name: bookName } = current ?? {}
    const params: SentencePlayerParams = { sentences, initialIndex, sourceMode: 'library', bookId, bookName }
    void navigator.navigateTo('/sentence/player', { arguments: params })
  }
  const title = showAll ? sprintf('Recent') : getBookDisplayName(current, sprintf)
  return (
    <BasePage
      leading={showBackButton && <BackIconPanel />}
      title={
        <h1 className={showBackButton ? CommonStyle.appBarTitleTextStyle : CommonStyle.homeAppBarTitleTextStyle}>
          {title && (
            <button type="button" className={styles.title} onClick={showFolders}>
              <bdi className={CommonStyle.clamped}>{title}</bdi>
              <Icon name="arrow_right" size={12} className={styles.arrow} />
            </button>
          )}
        </h1>
      }
      decoration="right"
      actions={
        sentences.length > 0 && (
          <IconButton label={sprintf('Play')} onClick={() => play(sentences)}>
            <AssetIcon name="ic_glossary_player_color" />
          </IconButton>
        )
      }
    >
      <SentenceList
        key={showAll ? 'all' : current?.id} // another folder begins without a search
        onPlay={play}
      />
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.add}`}
        aria-label={sprintf('Add Sentence')}
        onClick={() => void navigator.navigateTo('/sentence/add', { transition: 'fade' })}
      >
        <LineIcon path={signs.plus} size={28} strokeWidth={2} />
      </button>
    </BasePage>
  )
}
