import type { Content, ContentText, TableLayout, TDocumentDefinitions } from 'pdfmake/interfaces'
import type { ArticlePdfDocument } from './ArticlePdfDocument'

/** In points: the margins of an A4 page, and what is between them. */
const [side, edge] = [51.0236, 45.3543]
const width = 595.28 - 2 * side

/** The font draws ’ “ ” as wide as a Chinese sign, unless it is told that the text is English. */
const english = { fontFeatures: ['pwid'] } as unknown as Pick<ContentText, 'font'> // missing in the types
const inItsScript = (text: string) => (/\p{Script=Han}/u.test(text) ? { text } : { text, ...english })

const frame = (lineWidth: number, colour: string, fill?: string): TableLayout => ({
  hLineWidth: () => lineWidth,
  vLineWidth: () => lineWidth,
  hLineColor: () => colour,
  vLineColor: () => colour,
  fillColor: () => fill ?? null,
})

const rule = (lineColor: string): Content => ({
  canvas: [{ type: 'line', x1: 0, y1: 0, x2: width, y2: 0, lineWidth: 0.4, lineColor }],
})

/** How it is printed: on A4, with a footer on each page. */
export const articlePdfLayout = ({
  title,
  englishTitle,
  facts,
  sentences,
}: ArticlePdfDocument): TDocumentDefinitions => ({
  info: { title: englishTitle ?? title },
  pageSize: 'A4',
  pageMargins: [side, edge],
  defaultStyle: { font: 'Noto', lineHeight: 1.2 },
  footer: (page, total) => ({
    margin: [side, 4, side, 0],
    stack: [
      rule('#BDBDBD'),
      {
        margin: [0, 8, 0, 0],
        fontSize: 8,
        color: '#616161',
        columns: [
          'Tavrino · Learn with printable bilingual articles',
          { text: `Page ${page} / ${total}`, alignment: 'right' },
        ],
      },
    ],
  }),
  content: [
    {
      columnGap: 16,
      columns: [
        { ...inItsScript(title), fontSize: 22 },
        {
          width: 'auto',
          layout: frame(0.6, '#757575'),
          table: { body: [[{ text: 'Tavrino', fontSize: 10, margin: [4, 2] }]] },
        },
      ],
    },
    englishTitle ? { ...inItsScript(englishTitle), fontSize: 15, color: '#424242', margin: [0, 8, 0, 0] } : [],
    {
      margin: [0, 18],
      layout: frame(0.4, '#9E9E9E', '#F5F5F5'),
      table: {
        widths: ['*'],
        // Blanks that don't break keep each fact in one piece when the line is full.
        body: [[{ text: facts.map((fact) => fact.replaceAll(' ', '\u00a0')).join('      '), fontSize: 9, margin: 6 }]],
      },
    },
    sentences.length === 0 ? { text: 'No article sentences available.', fontSize: 11, color: '#424242' } : [],
    ...sentences.map(
      (sentence): Content => ({
        unbreakable: true,
        margin: [0, 0, 0, 12],
        stack: [
          { text: `${sentence.number}. ${sentence.english}`, ...english, fontSize: 10.5 },
          { ...inItsScript(sentence.translation), fontSize: 10, color: '#424242', margin: [0, 5, 0, 10] },
          rule('#E0E0E0'),
        ],
      }),
    ),
  ],
})
