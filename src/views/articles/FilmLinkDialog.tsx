import { type FormEvent, useState } from 'react'
import { useBusy, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import { ArticleCreation } from '#/model/articles/ArticleCreation'
import { findFilmLink } from '#/model/articles/FilmLink'
import { Button, TextField } from '#/ui/controls'
import { Sheets } from '#/ui/sheet'
import styles from './FilmLinkDialog.module.css'

/** Takes the address of a film. What is wrong with it stands below, and the learner may mend it. */
function FilmLinkDialog({ onCreated }: { onCreated: (article: Article) => void }) {
  const sprintf = useSprintf()
  const creation = useService(ArticleCreation)
  const [text, setText] = useState('')
  const [problem, setProblem] = useState('')
  const [isCreating, whileCreating] = useBusy()

  const submit = async (event: FormEvent) => {
    event.preventDefault()
    if (isCreating) return
    const link = findFilmLink(text)
    if (!link) return setProblem(sprintf('This is not the address of a film on YouTube or Bilibili.'))
    setProblem('')
    const answer = await whileCreating(creation.createArticleByFilm(link))
    if (answer.ok) onCreated(answer.value)
    else setProblem(answer.error.message || sprintf('Operation failed, please try again'))
  }
  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <TextField
        value={text}
        onChange={(text) => {
          setText(text)
          setProblem('')
        }}
        hintText={sprintf('Address of the film')}
        errorText={problem}
        inputMode="url"
        autoCapitalize="off"
        autoFocus
      />
      <Button type="submit" disabled={text.trim() === ''} isBusy={isCreating}>
        {sprintf('Create article')}
      </Button>
    </form>
  )
}

/** Asks for a film of another site. Answers with the article that it becomes. */
export function useFilmImport(): () => Promise<Article | undefined> {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return () =>
    sheets.showCustomModalBottomSheet<Article>(({ close }) => <FilmLinkDialog onCreated={close} />, {
      title: sprintf('Film from the web'),
      showCloseAction: true,
    })
}
