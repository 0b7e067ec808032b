import { useEffect, useRef, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import type { Article } from '#/model/articles/Article'
import { ArticleMedia } from '#/model/articles/ArticleMedia'
import { BilibiliParser } from '#/model/articles/BilibiliParser'
import { frameSandbox } from '#/platform/SiteFrame'
import { Button } from '#/ui/controls'
import { LinkLauncher } from '#/ui/toast'
import type { ArticleLesson } from './ArticleLesson'
import styles from './WatchedFilm.module.css'

/**
 * The film of a site whose player can't be steered, with the site's own controls. The article is read aloud beside it, and
 * only one of them is heard: who touches the film pauses the voice, and who plays the article gets a film at rest.
 */
export function WatchedFilm({ article, lesson }: { article: Article; lesson: ArticleLesson }) {
  const sprintf = useSprintf()
  const { cLaunchUrl } = useService(LinkLauncher)
  const address = useService(ArticleMedia).getPlayerAddress(article)
  const isGoingOn = useStore(useService(ArticlePlayer), () => lesson.isGoingOn)
  const frame = useRef<HTMLIFrameElement>(null)
  const isTouched = useRef(false)
  const [count, setCount] = useState(0)

  useEffect(() => {
    const look = () => {
      if (document.activeElement !== frame.current) return
      isTouched.current = true
      lesson.pause()
    }
    window.addEventListener('blur', look) // all that a page notices of what happens in another site's frame
    return () => window.removeEventListener('blur', look)
  }, [lesson])
  useEffect(() => {
    if (!isGoingOn || !isTouched.current) return
    isTouched.current = false
    setCount((count) => count + 1)
  }, [isGoingOn])

  if (!address) return null
  return (
    <div className={styles.area}>
      <iframe
        key={count}
        ref={frame}
        src={address}
        title={sprintf('Film')}
        className={styles.film}
        sandbox={frameSandbox}
        allow="encrypted-media; fullscreen; picture-in-picture"
        referrerPolicy="strict-origin-when-cross-origin"
      />
      <Button
        variant="text"
        onClick={() => void cLaunchUrl(BilibiliParser.getPage(BilibiliParser.parseStoredFromId(article.fromId ?? '')))}
      >
        {sprintf('Open in browser')}
      </Button>
    </div>
  )
}
