/*
 * Opens a sheet with the ways to a new article, waits for the learner's choice and runs the
 * matching entry of a record keyed by that choice. Text and story go through pages whose
 * navigation result is the article, photo and document end in the same document reader, and media
 * and film come from hooks of their own. The answer is undefined both when the learner gives up
 * and when a toast has told of a failure, so a caller can't tell these apart.
 */
import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { decodeText } from '#/base/text/decodeText'
import { Databases } from '#/data/databases/Databases'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import { ArticleImports } from '#/model/articles/ArticleImports'
import { MediaFileCheck } from '#/model/articles/MediaFileCheck'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { pickFiles } from '#/platform/pickFiles'
import { pickImage } from '#/platform/pickImage'
import { shrinkImage } from '#/platform/shrinkImage'
import { Loading } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { type ArticleCreateMethod, ArticleCreateMethodDialog } from './ArticleCreateMethodDialog'
import { useFilmImport } from './FilmLinkDialog'
import { useDocumentReading } from './useDocumentReading'

/** What a photo needs for its letters to be read. */
const readable = { width: 2200, height: 2200, quality: 0.85, isEnlarged: true }
/**
 * Goes by the end of the name, in either case: `talk.SRT` matches, `talk.srt.mp3` doesn't. Without
 * the g flag `test` remembers no position, so several searches can share the pattern.
 */
const subtitles = /\.(srt|vtt)$/i

/**
 * Asks for a way to a new article, one of those that are `offered`, and goes it. Answers with the article, which is still
 * being made. A long document becomes a library instead, which opens.
 */
export function useArticleCreation(): (offered?: readonly ArticleCreateMethod[]) => Promise<Article | undefined> {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const navigator = useService(Navigator)
  const readDocument = useDocumentReading()
  const importMedia = useMediaImport()
  const importFilm = useFilmImport()
  const { showToast } = useService(Toasts)

  // The reader answers false after a toast and undefined after a long document has become a
  // library; `||` folds both into undefined, as neither leaves an article to hand on.
  const readFile = async (file: File) => (await readDocument(file)) || undefined
  const ways: Readonly<Record<ArticleCreateMethod, () => Promise<Article | undefined>>> = {
    text: async () => (await navigator.navigateTo('/createArticle')) as Article | undefined,
    story: async () => (await navigator.navigateTo('/createArticle/story')) as Article | undefined,
    async photo() {
      const photo = await pickImage('gallery')
      if (!photo) return undefined
      try {
        // The outer `await` matters: without it a rejected reading would leave the `try` unseen,
        // and the learner would get no toast.
        return await readFile(await shrinkImage(photo, readable))
      } catch (exception) {
        logHandle(exception, 'A photo can’t be read')
        showToast(sprintf('This picture can’t be read.'))
        return undefined
      }
    },
    async document() {
      const [file] = await pickFiles({ accept: '.pdf,.txt,application/pdf,text/plain' })
      return file && readFile(file)
    },
    media: importMedia,
    film: importFilm,
  }
  return async (offered) => {
    const method = await sheets.showCustomModalBottomSheet<ArticleCreateMethod>(
      (sheet) => <ArticleCreateMethodDialog offered={offered} onChoose={sheet.close} />,
      { title: sprintf('New article') },
    )
    // Nothing chosen means nothing run. Otherwise the way starts once the sheet has answered, and
    // its promise is the caller's answer.
    return method && ways[method]()
  }
}

/** Takes a sound or film of the phone, and the subtitles that the learner chooses with it. */
function useMediaImport() {
  const sprintf = useSprintf()
  const loading = useService(Loading)
  const articles = useService(StudyArticleProvider)
  const imports = useService(ArticleImports)
  const databases = useService(Databases)
  const check = useService(MediaFileCheck)
  const { showToast } = useService(Toasts)

  return async (): Promise<Article | undefined> => {
    const files = await pickFiles({ accept: 'audio/*,video/*,.srt,.vtt', isMultiple: true })
    // With `a.srt` and `b.mp3` chosen, `b.mp3` is the medium; with `a.srt` alone the fallback
    // hands that one to the check; with no files at all it is undefined.
    const file = files.find(({ name }) => !subtitles.test(name)) ?? files[0] // subtitles alone are refused like a letter
    if (!file) return undefined
    const objection = await check.checkFileValidity(file)
    if (objection) {
      showToast(objection)
      return undefined
    }
    const dialog = loading.showLoading(sprintf('Loading...'))
    try {
      // The id is worked out before the import, so that a file which is an article already ends in
      // a toast and isn't added again.
      const id = await ArticleImports.getId(file)
      if (articles.isArticleExists('local-file', id)) showToast(sprintf('This file is an article already.'))
      else {
        // Just the first subtitle file counts. Without one, `text` and then `subtitle` stay
        // undefined, and the medium is added alone.
        const text = await files.find(({ name }) => subtitles.test(name))?.arrayBuffer()
        const subtitle = text && decodeText(new Uint8Array(text))
        // Awaited here so that a failed import reaches the `catch`, and so that the loading dialog
        // stays until the import has ended.
        return await imports.add({ file, from: 'local-file', subtitle }, id)
      }
    } catch (exception) {
      logHandle(exception, 'A file can’t be imported')
      const isInUse = databases.state.status === 'inUse'
      showToast(sprintf(isInUse ? 'Tavrino is open in another tab' : 'There is no room for this file on the phone.'))
    } finally {
      dialog.close()
    }
    return undefined
  }
}
