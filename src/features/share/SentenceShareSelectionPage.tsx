import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { Button, CheckCircle } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { ArticleSharePreview } from './ArticleSharePreviewPage'
import styles from './SentenceShareSelectionPage.module.css'
import { SharedArticleView } from './SharedArticleView'

const most = 5

/** Chooses the sentences of an article that make a poster. */
export const SentenceShareSelectionPage = ({ id }: { id: string }) => (
  <SharedArticleView id={id}>
    {(article, sentences) => (
      <SentenceSelection article={article} sentences={sentences.filter(({ sentence }) => sentence.trim())} />
    )}
  </SharedArticleView>
)

interface SentenceSelectionProps {
  article: Article
  sentences: readonly ArticleSentence[]
}

function SentenceSelection({ article, sentences }: SentenceSelectionProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const [selection, setSelection] = useState<ReadonlySet<number>>(new Set())

  const toggle = (position: number) => {
    const changed = new Set(selection)
    if (!changed.delete(position)) changed.add(position)
    if (changed.size > most) return showToast(sprintf('You can select up to %s sentences.', most))
    setSelection(changed)
  }
  const openPreview = () => {
    const chosen = sentences.filter((_, position) => selection.has(position)) // in the order of the article
    void navigator.pushNewPage(<ArticleSharePreview article={article} sentences={chosen} isChoice />)
  }
  return (
    <BasePage
      title={sprintf('Select sentences')}
      leading={<BackIconPanel />}
      bottomBar={
        <div className={styles.bar}>
          <p role="status">{sprintf('%1s/%2s selected', selection.size, most)}</p>
          <Button begins disabled={selection.size === 0} onClick={openPreview}>
            {sprintf(selection.size === 0 ? 'Select at least one sentence' : 'Generate poster')}
          </Button>
        </div>
      }
    >
      <div className={styles.header}>
        <p>{sprintf('Choose 1-%s sentences to generate a poster.', most)}</p>
        <p>{sprintf('Sentences will be shown in article order.')}</p>
      </div>
      <ul className={styles.sentences}>
        {sentences.map(({ sentence, translation }, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text may say the same twice, and never changes here
          <li key={position}>
            <button
              type="button"
              aria-pressed={selection.has(position)}
              className={`${CommonStyle.pressable} ${styles.sentence}`}
              onClick={() => toggle(position)}
            >
              <CheckCircle isChosen={selection.has(position)} />
              <span>
                <span lang="en" dir="ltr">
                  {sentence.trim()}
                </span>
                {translation.trim() && (
                  <span dir="auto" className={styles.translation}>
                    {translation.trim()}
                  </span>
                )}
              </span>
            </button>
          </li>
        ))}
      </ul>
    </BasePage>
  )
}
