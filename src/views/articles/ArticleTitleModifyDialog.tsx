import { type FormEvent, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { ArticleStore } from '#/model/articles/ArticleStore'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { Button, WordCountTextField } from '#/ui/controls'
import { Loading } from '#/ui/loading'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import styles from './ArticleTitleModifyDialog.module.css'

const longestTitle = 50

interface ArticleTitleModifyDialogProps {
  article: Pick<Article, 'id' | 'title'>
  onClose: () => void
}

/** Gives an article another title. */
function ArticleTitleModifyDialog({ article, onClose }: ArticleTitleModifyDialogProps) {
  const sprintf = useSprintf()
  const loading = useService(Loading)
  const repository = useService(ArticleRepository)
  const articles = useService(StudyArticleProvider)
  const store = useService(ArticleStore)
  const { showToast } = useService(Toasts)
  const [text, setText] = useState('')

  const update = async (title: string) => {
    const { ok } = await repository.updateArticleTitle(article.id, title)
    // Saved is saved, also when nobody can be asked any more.
    if (ok && !(await articles.refreshArticle(article.id))) store.change(article.id, { title })
    return ok
  }
  const submit = async (event: FormEvent) => {
    event.preventDefault()
    const title = text.trim()
    if (title === '' || title === article.title) return onClose()
    if (!(await loading.during(update(title)))) return // the learner has been told why, and may try again
    showToast(sprintf('Title updated'))
    onClose()
  }
  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <WordCountTextField
        value={text}
        onChange={setText}
        hintText={sprintf('Enter article title')}
        wordLimit={longestTitle}
        maxLines={3}
        autoFocus
      />
      <Button type="submit">{sprintf('Confirm')}</Button>
    </form>
  )
}

/** Opens the sheet in which an article gets another title. */
export function useTitleEditor() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return (article: Pick<Article, 'id' | 'title'>) =>
    sheets.showCustomModalBottomSheet(
      ({ close }) => <ArticleTitleModifyDialog article={article} onClose={() => close()} />,
      { title: sprintf('Edit Title'), showCloseAction: true },
    )
}
