import { useEffect, useState } from 'react'
import { useBusy, useIsMounted, useService } from '#/base/react'
import { countWords } from '#/base/text/countWords'
import { useSprintf } from '#/i18n/react'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { AppConfig } from '#/model/config/AppConfig'
import { Button, RichWordCountTextField } from '#/ui/controls'
import { useLeaveQuestion } from '#/ui/dialog'
import { StatusView } from '#/ui/loading'
import { Navigator, useRoute } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './CreateArticlePage.module.css'

/** Where the learner corrects the text of an article. The page closes with true when it is being made anew. */
export function ArticleSubtitleModifyPage({ id }: { id: string }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id: routeId } = useRoute()
  const repository = useService(ArticleRepository)
  const assets = useService(ArticleAssets)
  const articles = useService(StudyArticleProvider)
  const wordLimit = useService(AppConfig).serverConfig.articleMaxLength
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const [status, setStatus] = useState<'loading' | 'ready' | 'failed'>('loading')
  const [known, setKnown] = useState('')
  const [text, setText] = useState('')
  const [isSaving, whileSaving] = useBusy()

  const load = async () => {
    setStatus('loading')
    const answer = await repository.getStudyArticleById(id, { showError: false })
    const sentences = answer.ok ? await assets.getSentences(answer.value) : undefined
    if (!isMounted.current) return
    const text = sentences?.map(({ sentence }) => sentence).join('\n') ?? (answer.ok ? answer.value.content : null)
    setKnown(text ?? '')
    setText(text ?? '')
    setStatus(text === null ? 'failed' : 'ready')
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest `load` does
  useEffect(() => void load(), [id])

  const isChanged = text.trim() !== known.trim()
  useLeaveQuestion(isChanged)

  const rebuild = async () => {
    const { ok } = await repository.rebuildArticle(id, { content: text.trim() })
    if (ok) await articles.refreshArticle(id)
    return ok
  }
  const save = async () => {
    const isRebuilt = await whileSaving(rebuild())
    if (!isMounted.current || !isRebuilt) return
    showToast(sprintf('Article is being rebuilt, please wait…'))
    navigator.close(routeId, true)
  }
  return (
    <BasePage
      title={sprintf('Edit subtitle')}
      leading={<CloseIconPanel />}
      decoration="right"
      isResizedForKeyboard
      actions={
        <Button
          variant="text"
          disabled={text.trim() === '' || !isChanged}
          isBusy={isSaving}
          onClick={() => void save()}
        >
          {sprintf('Save')}
        </Button>
      }
    >
      <StatusView status={status} onRetry={() => void load()}>
        <div className={styles.page}>
          <RichWordCountTextField
            value={text}
            onChange={setText}
            aria-label={sprintf('Edit subtitle')}
            wordLimit={countWords(known) < wordLimit ? wordLimit : undefined} // a long film keeps its end
            minLines={12}
            lang="en"
          />
        </div>
      </StatusView>
    </BasePage>
  )
}
