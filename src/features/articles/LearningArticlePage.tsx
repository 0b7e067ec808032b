import { useEffect, useState } from 'react'
import { formatDuration } from '#/base/dates/formatDate'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleRecordsProvider } from '#/model/articles/ArticleRecordsProvider'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { LineIcon } from '#/ui/icon'
import { StatusView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { IconButton } from '#/ui/style'
import CommonStyle from '#/ui/style/common.module.css'
import { Toasts } from '#/ui/toast'
import { Visual } from '#/ui/visual'
import { articleFilm } from '#/views/articles/articleFilm'
import { useArticle } from '#/views/articles/useArticle'
import styles from './LearningArticlePage.module.css'

/** Where an article is read while it is heard. */
export function LearningArticlePage({ id }: { id: string }) {
  const repository = useService(ArticleRepository)
  const player = useService(ArticlePlayer)
  const records = useService(ArticleRecordsProvider)
  const article = useArticle(id)
  const [isUnknown, setUnknown] = useState(false)
  const isReady = article?.status === 'DONE'
  const isFilm = useStore(player, ({ mode }) => mode === 'video' && player.track?.articleId === id)

  const find = async () => {
    setUnknown(false)
    setUnknown(!(await repository.getStudyArticleById(id, { showError: false })).ok)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest `find` does
  useEffect(() => void (article || find()), [id])
  // biome-ignore lint/correctness/useExhaustiveDependencies: what else becomes of the article is no reason to begin anew
  useEffect(() => {
    if (!article || !isReady) return
    records.addItem(article)
    void player.open(article, { isPlaying: player.track?.articleId === id && player.isGoingOn })
    return () => void player.switchPlaybackContext('miniPlayer')
  }, [player, records, id, isReady])

  return (
    <BasePage
      title={article ? Article.getFullTitle(article) : ''}
      leading={<BackIconPanel />}
      bottomBar={isReady && <Controls />}
    >
      <StatusView status={article ? 'ready' : isUnknown ? 'failed' : 'loading'} onRetry={() => void find()}>
        {isFilm && (
          <div className={styles.film}>
            <Visual of={articleFilm} />
          </div>
        )}
        {article && <Sentences article={article} />}
      </StatusView>
    </BasePage>
  )
}

function Sentences({ article }: { article: Article }) {
  const assets = useService(ArticleAssets)
  const player = useService(ArticlePlayer)
  const [sentences, setSentences] = useState<readonly ArticleSentence[]>()
  const current = useStore(player, ({ positionMs }) =>
    player.track?.articleId === article.id
      ? (sentences?.findLastIndex(({ start }) => start * 1000 <= positionMs) ?? -1)
      : -1,
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another version has other sentences
  useEffect(() => {
    let isCurrent = true
    void assets.getSentences(article).then((found) => isCurrent && setSentences(found))
    return () => {
      isCurrent = false
    }
  }, [assets, article.sentencesUrl])

  // Without a connection, the text is there all the same.
  if (!sentences) return <p className={styles.text}>{article.content}</p>
  return (
    <ol className={styles.sentences}>
      {sentences.map(({ sentence, translation, start, startIndex }, index) => (
        <li key={startIndex}>
          <button
            type="button"
            className={`${CommonStyle.pressable} ${styles.sentence}`}
            aria-current={index === current}
            onClick={() => {
              player.seek(start * 1000)
              void player.play()
            }}
          >
            <span lang="en" dir="ltr">
              {sentence}
            </span>
            {translation && <small dir="auto">{translation}</small>}
          </button>
        </li>
      ))}
    </ol>
  )
}

const signs = { play: 'M8 5v14l11-7z', pause: 'M8 5v14M16 5v14' }

function Controls() {
  const sprintf = useSprintf()
  const player = useService(ArticlePlayer)
  const { showToast } = useService(Toasts)
  const isGoingOn = useStore(player, () => player.isGoingOn)
  const positionMs = useStore(player, (state) => state.positionMs)
  const durationMs = useStore(player, (state) => state.durationMs)

  const toggle = async () => {
    if (isGoingOn) player.pause()
    else if (!(await player.play())) showToast(sprintf('Playback failed, tap to retry'))
  }
  return (
    <div className={styles.controls}>
      <IconButton label={sprintf(isGoingOn ? 'Pause' : 'Play')} className={styles.play} onClick={() => void toggle()}>
        <LineIcon path={isGoingOn ? signs.pause : signs.play} size={28} strokeWidth={isGoingOn ? 3 : 1.8} />
      </IconButton>
      <span dir="ltr">{`${formatDuration(positionMs)} / ${formatDuration(durationMs)}`}</span>
    </div>
  )
}
