import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { sentences } from './entries'
import { improve } from './improve'
import { Language } from './Language'
import { joinLines, leaveOutEdges } from './pages'

const language = new Language()
afterAll(() => language.close())

test('without a model, it mends sure mistakes and translates only what it knows', async () => {
  expect(await language.improve('She don’t know. Yesterday I go to the park.')).toBe(
    'She doesn’t know. Yesterday I went to the park.',
  )
  expect(await language.translate('banana')).toContain('香蕉')
  const [english = '', chinese = ''] = sentences[100] ?? []
  expect(await language.translate(english)).toBe(chinese)
  expect(await language.translate('Practice makes perfect.')).toBe('熟能生巧')
  expect(await language.translate('She was late for the banana.')).toBeUndefined()
  expect(await language.translateSentences([english, 'She was late for the banana.'])).toEqual([chinese, ''])
})

test('a file that is no document is refused, and the next one is read', async () => {
  await expect(language.readDocument(new Uint8Array([0xff, 0xfe, 0xfd, 0, 1]))).rejects.toThrow()
  expect(await language.readDocument(new TextEncoder().encode('It stopped.'))).toBe('It stopped.')
  const fromWindows = new Uint8Array([0xa1, 0xb0, ...Buffer.from('Go!'), 0xa1, 0xb1])
  expect(await language.readDocument(fromWindows)).toBe('“Go!”')
  const zipped = new Uint8Array([...Buffer.from('PK'), 3, 4, 20, 0, 6, 0])
  await expect(language.readDocument(zipped)).rejects.toThrow()
})

/** A line is its size, how far it stands above the foot of the page, and its text. */
type SetLine = readonly [size: number, height: number, text: string]

/** The smallest file that a reader takes. */
function makePdf(pages: readonly (readonly SetLine[])[]): Uint8Array {
  const streams = pages.map((lines) =>
    lines.map(([size, height, text]) => `BT /F ${size} Tf 40 ${height} Td (${text}) Tj ET`).join('\n'),
  )
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, index) => `${4 + index * 2} 0 R`).join(' ')}]>>`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
    ...streams.flatMap((stream, index) => [
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 400 600]/Resources<</Font<</F 3 0 R>>>>/Contents ${5 + index * 2} 0 R>>`,
      `<</Length ${stream.length}>>\nstream\n${stream}\nendstream`,
    ]),
  ]
  const body = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj`).join('\n')
  return new TextEncoder().encode(`%PDF-1.4\n${body}\ntrailer<</Root 1 0 R>>`)
}

/** Raised, as the number of a note is, within the text of a line. */
const smallNumber = (number: number) => `) Tj /F 7 Tf 4 Ts (${number}`

test('reads a PDF without what repeats on its pages and the numbers of notes, and its headings whole', async () => {
  const text = await language.readDocument(
    makePdf([
      [
        [9, 570, 'Island Tales 1'],
        [9, 20, 'For Ann'],
        [24, 530, 'Two Days on the'],
        [24, 500, 'Island'],
        [12, 460, 'The wind came from the north, and it was longer than a'],
      ],
      [
        [9, 570, '2 The First Day'],
        [12, 530, 'single afternoon. There were'],
        [12, 515, '3'],
        [12, 500, 'candles left.'],
      ],
      [
        [9, 570, 'Island Tales'],
        [9, 20, 'For Ann'],
        [16, 530, 'The Second Day'],
        [12, 500, `Nobody had slept in 1999.${smallNumber(1)}`],
      ],
    ]),
  )
  expect(text).toBe(`Two Days on the Island
The wind came from the north, and it was longer than a single afternoon. There were 3 candles left.
The Second Day
Nobody had slept in 1999.`)
})

test('joins the lines of a page to paragraphs', () => {
  const page = `The Old Clock
In the middle of the town there was an old clock, for exam-
ple the well-
known one that everybody loved and nobody ever looked at.
It stopped.
Nobody saw it until the next morning came and went again.`
  expect(joinLines(page.split('\n').map((text, top) => ({ text, size: 1, top })))).toBe(`The Old Clock
In the middle of the town there was an old clock, for example the well-known one that everybody loved and nobody ever looked at. It stopped.
Nobody saw it until the next morning came and went again.`)
})

test('begins a paragraph after more room, and with another language', () => {
  const lines = [
    [0, 'By Tom Reed'],
    [32, 'A city is never quiet, but at four in the morning it comes close to'],
    [50, 'Reading, where the foxes are.'],
    [68, '城市从来不会安静，但是凌晨四点，它接近'],
    [86, '雷丁。'],
    [104, 'The bakers are awake.'],
  ] as const
  expect(joinLines(lines.map(([top, text]) => ({ text, size: 12, top })))).toBe(`By Tom Reed
A city is never quiet, but at four in the morning it comes close to Reading, where the foxes are.
城市从来不会安静，但是凌晨四点，它接近雷丁。
The bakers are awake.`)
})

test('goes on where a line breaks within a sentence of either language, and not after a word to learn', () => {
  const lines = [
    'My brother took a tent. 我哥哥带了一顶帐',
    '篷和一张地图。上午他就出发了。Then he',
    'left. 然后他走了。',
    'tent 帐篷',
    'map 地图',
  ]
  const text = joinLines(lines.map((text, top) => ({ text, size: 1, top })))
  expect(text).toBe(`My brother took a tent. 我哥哥带了一顶帐篷和一张地图。上午他就出发了。Then he left. 然后他走了。
tent 帐篷
map 地图`)
})

test('leaves out the address and the number below the pages of a printed web page', () => {
  const texts = ['The foxes cross', 'the road at night.']
  const pages = texts.map((text, index) => [
    { text, size: 12, top: 50 },
    { text: `https://example.com/foxes ${index + 1}/2`, size: 9, top: 560 },
  ])
  expect(leaveOutEdges(pages).map((page) => page.map(({ text }) => text))).toEqual(texts.map((text) => [text]))
})

const readLines = (name: string) =>
  readFileSync(join(import.meta.dirname, name), 'utf8')
    .trim()
    .split('\n')

test('mends the mistakes for which it has rules', () => {
  const wrongly = readLines('mistakes/mistakes.tsv').filter((line) => {
    const [wrong = '', right = ''] = line.split('\t')
    return !right.split('|').includes(improve(wrong).text)
  })
  expect(wrongly).toEqual([])
})

test('leaves right sentences alone: those in which a careless rule sees mistakes, and all of the dictionary', () => {
  const right = [...readLines('mistakes/right.txt'), ...sentences.map(([english]) => english)]
  expect(right.length).toBeGreaterThan(8000)
  expect(right.filter((text) => improve(text).text !== text)).toEqual([])
})

test('a text keeps all that isn’t wrong, and a verb isn’t put into the present where others are in the past', () => {
  const text = '  "It’s 3.50!" he said...\n\nHe don’t know   it. "Why?"  i asked; she sing a song.\n'
  expect(improve(text).text).toBe(text.replace('don’t', 'doesn’t').replace(' i ', ' I '))
})

test('with a model, sentences keep their places, and a story its title', async () => {
  const answers = ['1. 它停了。\n3、为什么？', '**The Grey Cat**\n\nA cat sat down.\nIt slept.', 'The clock stopped.']
  const questions: string[] = []
  const model = createServer(async (request, response) => {
    let body = ''
    for await (const piece of request) body += piece
    questions.push(JSON.parse(body).messages.at(-1).content)
    const content = answers[questions.length - 1]
    response.end(`data: ${JSON.stringify({ choices: [{ delta: { content } }] })}\n\ndata: [DONE]\n\n`)
  })
  await new Promise<void>((done) => model.listen(0, '127.0.0.1', done))
  const url = `http://127.0.0.1:${(model.address() as AddressInfo).port}/v1`
  const helped = new Language({ chat: { url, model: 'm' } })
  const english = ['It stopped here.', 'Nobody knew\nit yet.', 'Why was that so?']
  expect(await helped.translateSentences(english)).toEqual(['它停了。', '', '为什么？'])
  expect(questions[0]).toBe('1. It stopped here.\n2. Nobody knew it yet.\n3. Why was that so?')
  const wish = { character: 'a grey cat', place: '', theme: 'mystery', twist: '', other: '', length: '150' }
  expect(await helped.tellStory(wish, 'A1')).toMatchObject({
    title: 'The Grey Cat',
    sentences: ['A cat sat down.', 'It slept.'],
  })
  expect(await helped.writeInEnglish('钟停了。', 'A1')).toBe('The clock stopped.')
  await helped.close()
  model.close()
})
