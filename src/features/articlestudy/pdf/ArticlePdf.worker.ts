import pdfMake from 'pdfmake/build/pdfmake'
import { type Port, serve } from '#/platform/remote'
import type { ArticlePdfDocument } from './ArticlePdfDocument'
import { articlePdfLayout } from './articlePdfLayout'

/** Makes the PDF beside the page, which would stand still for it. */
export class ArticlePdfBuilder {
  /** @param font the whole address of a TTF: with another format, the file becomes huge. */
  build(document: ArticlePdfDocument, font: string): Promise<Blob> {
    pdfMake.addFonts({ Noto: { normal: font, bold: font } })
    return pdfMake.createPdf(articlePdfLayout(document)).getBlob()
  }
}

serve(self as unknown as Port, new ArticlePdfBuilder())
