import { useEffect, useMemo, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { findCommonArticleId } from '#/model/sentenceplayer/articleSegments'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { Button, IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, LineIcon, signs } from '#/ui/icon'
import { BatchBar, Pager, TabBar, useSelection } from '#/ui/list'
import { Navigator, useBackSteps } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { useSentenceAnalysis } from '#/views/sentences/useSentenceAnalysis'
import { useSilenceAtEnd } from '#/views/voice/useSilenceAtEnd'
import styles from './ArticleKnowledgePage.module.css'
import { ArticleKnowledgeSentences } from './ArticleKnowledgeSentences'
import { ArticleKnowledgeWords } from './ArticleKnowledgeWords'
import { findWordsOfArticle } from './extractOrderedWords'
import { indexOf, SavedSentences } from './SavedSentences'
import { Transcript } from './Transcript'
import { useHeadwords } from './useCollectedWords'
import { useFreshArticle } from './useFreshArticle'

/** What the learner has collected of an article: to hear, to look up and to let go. */
export function ArticleKnowledgePage({ id }: { id: string }) {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const glossary = useService(GlossaryProvider)
  const provider = useService(SentenceProvider)
  const { showToast } = useService(Toasts)
  const { article, missing, retry } = useFreshArticle(id)
  const [transcript] = useState(() => Transcript.open(services, article))
  const [saved] = useState(() => SavedSentences.open(services, id))
  const [index, setIndex] = useState(0)
  const text = useStore(transcript, (state) => state)
  const collected = useStore(glossary, (state) => state)
  const kept = useStore(saved, (state) => state)
  const keptAnywhere = useStore(provider, (state) => state.items)
  const showAnalysis = useSentenceAnalysis()
  useSilenceAtEnd()
  useEffect(() => void (article && transcript.follow(article)), [transcript, article])
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is kept or let go elsewhere shows here, too
  useEffect(() => void saved.load(), [saved, keptAnywhere])

  const headwords = useHeadwords(text.sentences)
  const words = useMemo(
    () => findWordsOfArticle(text.sentences, collected.items, headwords),
    [text.sentences, collected.items, headwords],
  )
  const keys = index === 0 ? words.map(({ word }) => word) : kept.sentences.map((sentence) => sentence.id)
  const selection = useSelection(keys)
  useBackSteps(selection.isActive ? 1 : 0, selection.end)

  const remove = async () => {
    const { chosen } = selection
    selection.end()
    let failed = 0
    if (index === 0) failed = await glossary.removeWords(chosen)
    else for (const sentenceId of chosen) if (!(await provider.removeSentence(sentenceId))) failed++
    if (index === 1) await saved.load()
    if (failed > 0) showToast(sprintf('Operation failed, please try again'))
  }
  const playAll = () => {
    if (index === 0) return void navigator.navigateTo('/glossary/player', { arguments: { words, articleId: id } })
    const params: SentencePlayerParams = {
      sentences: kept.sentences,
      sourceMode: findCommonArticleId(kept.sentences) === id ? 'article' : 'library',
      articleId: id,
      articleTitle: article?.title ?? undefined,
      articleEnTitle: article?.enTitle ?? undefined,
      isFromKnowledgePage: true,
    }
    void navigator.navigateTo('/sentence/player', { arguments: params })
  }
  const analyse = (saved: UserSentenceBookSentence) => {
    const sentences = text.sentences.length > 0 ? text.sentences : undefined
    const articleId = saved.sourceId || id
    void showAnalysis({ articleId, sentence: saved.sentence, index: indexOf(saved), sentences })
  }
  const turnTo = (next: number) => {
    selection.end()
    setIndex(next)
  }
  const tabs = [sprintf('Vocabulary'), sprintf('Sentences')]
  const position = { index, onIndexChange: turnTo }
  const textStatus = missing ? 'failed' : text.status === 'ready' && !headwords ? 'loading' : text.status
  return (
    <BasePage
      title={sprintf(selection.isActive ? 'Edit' : 'Article Knowledge')}
      leading={<BackIconPanel />}
      actions={
        selection.isActive ? (
          <Button variant="text" onClick={selection.end}>
            {sprintf('Cancel')}
          </Button>
        ) : (
          <IconButton label={sprintf('Edit')} onClick={() => selection.begin()}>
            <Icon name="checklist" size={22} />
          </IconButton>
        )
      }
      bottomBar={
        selection.isActive && (
          <BatchBar
            isAllSelected={selection.isAll}
            onToggleAll={selection.toggleAll}
            isEnabled={selection.chosen.length > 0}
            onAction={() => void remove()}
            isDestructive
            action={sprintf('Unfavorite')}
          />
        )
      }
    >
      <div className={styles.page}>
        <TabBar tabs={tabs} {...position} layout="start" />
        <div className={styles.lists}>
          <Pager tabs={tabs} count={tabs.length} {...position}>
            {(page) =>
              page === 0 ? (
                <ArticleKnowledgeWords
                  status={textStatus === 'ready' ? collected.status : textStatus}
                  words={words}
                  selection={selection}
                  onRetry={() => {
                    void (article ? transcript.retry(article) : retry())
                    void glossary.refreshData()
                  }}
                />
              ) : (
                <ArticleKnowledgeSentences
                  status={kept.status}
                  sentences={kept.sentences}
                  selection={selection}
                  onAnalyse={analyse}
                  onRetry={() => void saved.load()}
                />
              )
            }
          </Pager>
        </div>
        {!selection.isActive && keys.length > 0 && (
          <button
            type="button"
            className={`${CommonStyle.pressable} ${styles.play}`}
            aria-label={sprintf('Play')}
            onClick={playAll}
          >
            <LineIcon path={signs.play} size={26} strokeWidth={2} />
          </button>
        )}
      </div>
    </BasePage>
  )
}
