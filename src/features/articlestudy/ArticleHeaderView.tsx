import { useMemo } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleTips } from '#/model/articleplayer/ArticleTips'
import { Article } from '#/model/articles/Article'
import { Icon } from '#/ui/icon'
import { ArticlePlayCountText } from '#/views/articles/ListItemV2'
import styles from './ArticleHeaderView.module.css'

/** "05 Mar. 2025", in every language. */
function formatArticleDate(time: string): string {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return ''
  const [, month, day, year] = date.toDateString().split(' ') // "Wed Mar 05 2025": making formats takes a phone longer
  return `${day} ${month}. ${year}`
}

/** What the article is, and how to work with its text until the learner has found out. */
export function ArticleHeaderView({ article }: { article: Article }) {
  const sprintf = useSprintf()
  const isTipShown = useStore(
    useService(ArticleTips),
    (tips) => !(tips.isLongPressWordDone && tips.isDoubleTapSentenceDone),
  )
  const date = useMemo(() => formatArticleDate(article.addTime), [article.addTime])
  return (
    <header className={styles.header}>
      <h1 className={styles.title} dir="auto">
        {Article.getFullTitle(article)}
      </h1>
      <div className={styles.facts}>
        {date && (
          <span lang="en" dir="ltr">
            {date}
          </span>
        )}
        <ArticlePlayCountText playCount={article.playCount} iconSize={12} />
      </div>
      <div className={styles.tipFrame} data-shown={isTipShown || undefined} inert={!isTipShown}>
        <div className={styles.tipRoom}>
          <p className={styles.tip}>
            <Icon name="articleKnowledge" size={14} />
            {sprintf('Long press word to lookup; Double tap sentence to favorite')}
          </p>
        </div>
      </div>
    </header>
  )
}
