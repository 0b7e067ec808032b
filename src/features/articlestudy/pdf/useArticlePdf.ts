/*
 * Exports an article in one go: it prepares the document, has a worker build the PDF and offers
 * the file to the share sheet. If share() doesn't report success, the file is saved instead. An
 * overlay covers the page until the file is ready. Whatever fails within the try is logged.
 */
import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { keepFile } from '#/platform/keepFile'
import { remote } from '#/platform/remote'
import { ShareSheet } from '#/platform/ShareSheet'
import { saveFile } from '#/platform/saveFile'
import { Loading } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import type { ArticlePdfBuilder } from './ArticlePdf.worker'
import { ArticlePdfDocument } from './ArticlePdfDocument'

/** Hands an article to another app as a PDF to be printed, or saves it where the system has no sheet for that. */
export function useArticlePdf() {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const loading = useService(Loading)
  const sheet = useService(ShareSheet)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  return async (article: Article, sentences: readonly ArticleSentence[]) => {
    const overlay = loading.showLoading(sprintf('Generating PDF...'))
    // Each export has a worker of its own, which can therefore be terminated at the end without
    // disturbing another one.
    const worker = new Worker(new URL('./ArticlePdf.worker.ts', import.meta.url), { type: 'module' })
    try {
      const font = await keepFile('/assets/fonts/NotoSansSC-Tavrino.ttf')
      const document = ArticlePdfDocument.fromArticle(article, sentences, new Date(clock.now()))
      const pdf = await remote<ArticlePdfBuilder>(worker).build(document, font)
      const file = new File([pdf], ArticlePdfDocument.nameFile(article), { type: 'application/pdf' })
      // Closed before the sheet opens, so that the overlay doesn't stand there while the learner
      // chooses. The finally block closes it again for exports that fail earlier, so after a
      // success close() is called twice.
      overlay.close()
      if (!(await sheet.share({ title: document.title, text: document.title, file }))) saveFile(file, file.name)
    } catch (exception) {
      logHandle(exception, 'export article pdf failed')
      // The learner may have left the page during the export; then the failure is only logged.
      if (isMounted.current) showToast(sprintf('Export PDF failed, please try again'))
    } finally {
      worker.terminate()
      overlay.close()
    }
  }
}
