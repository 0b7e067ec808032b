import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Context, Hono } from 'hono'
import { PNG } from 'pngjs'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import type { Env } from '../answers'
import { soundName } from '../articles/ArticleFiles'
import type { StoredArticle } from '../articles/ArticleShelves'
import { published } from '../articles/published'

const read = (name: string) => readFileSync(join(import.meta.dirname, 'frames', name), 'utf8')
const page = read('film.html')
const bridges = { youtube: read('youtube.js'), bilibili: read('bilibili.js') }

const articles = [...published.values()]
const partCount = 3

/** Each published article is a film here: "tavrino-001" is the first. */
const findOnYouTube = (id = '') => articles[Number(/^tavrino-(\d{3})$/.exec(id)?.[1] ?? 0) - 1]

/** Each film here has three of them as its parts: those of "BV1tavrino01" are the first ones. */
const listOnBilibili = (bvid = '') => {
  const number = Number(/^BV1tavrino(\d{2})$/.exec(bvid)?.[1] ?? 0)
  return number > 0 ? articles.slice((number - 1) * partCount, number * partCount) : []
}
const findByCid = (cid = '') => articles[Number(cid) - 1]
const cidOf = (article: StoredArticle) => articles.indexOf(article) + 1

async function readSentences(c: Context<Env>, article: StoredArticle): Promise<readonly ArticleSentence[]> {
  const { files, maker } = c.var.articles
  await maker.prepare(article.id)
  return files.readSentences(article)
}

const escapeHtml = (text: string) => text.replace(/[<>&"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A page with the film, which is the sound of the article before a landscape. */
async function showFilm(c: Context<Env>, site: keyof typeof bridges, article: StoredArticle) {
  const cues = (await readSentences(c, article)).map(({ start, sentence }) => [start, sentence])
  const values: Readonly<Record<string, string>> = {
    title: escapeHtml(article.title),
    picture: pictureOf(article),
    source: `/assets-host/articles/${article.id}/${soundName(article)}`,
    cues: escapeHtml(JSON.stringify(cues)),
  }
  const film = page.replace(/\{(title|picture|source|cues)\}/g, (_, name) => values[name] ?? '')
  return c.html(film.replace('</body>', () => `<script>${bridges[site]}</script></body>`))
}

/** Hills before the evening sky, of other colours for each film. */
function drawPicture(article: StoredArticle): Uint8Array {
  const [width, height] = [320, 180]
  const picture = new PNG({ width, height })
  const number = cidOf(article)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const hill = 110 + 30 * Math.sin(x / 40 + number) + 12 * Math.sin(x / 13 + number * 2)
      const light = y / height
      const sky = [60 + 170 * light, 90 + ((number * 37) % 60) + 50 * light, 150 - 20 * light]
      picture.data.set([...(y > hill ? [22, 48, 74] : sky), 255], (y * width + x) * 4)
    }
  return PNG.sync.write(picture)
}

const pictures = new Hono<Env>().get('/:cid', (c) => {
  const article = findByCid(c.req.param('cid').replace('.png', ''))
  return article ? c.body(new Uint8Array(drawPicture(article)), 200, { 'content-type': 'image/png' }) : c.notFound()
})
const pictureOf = (article: StoredArticle) => `/standins/pictures/${cidOf(article)}.png`

async function readLines(c: Context<Env>, article: StoredArticle, language = 'en') {
  const sentences = await readSentences(c, article)
  return sentences.map(({ start, end, sentence, translation }) => ({
    start,
    end,
    text: language === 'zh' ? translation : sentence,
  }))
}

/** Answers as YouTube does to `FilmSites` and to the app's frames. */
const youTube = new Hono<Env>()
  .get('/favicon.ico', (c) => c.body(null, 204))
  .get('/oembed', (c) => {
    const address = c.req.query('url') ?? ''
    const id = URL.canParse(address) ? new URL(address).searchParams.get('v') : null
    const article = findOnYouTube(id ?? undefined)
    if (!article) return c.text('Not Found', 404)
    return c.json({ title: article.title, author_name: 'Tavrino', type: 'video', thumbnail_url: pictureOf(article) })
  })
  .get('/watch', (c) => {
    const id = c.req.query('v') ?? ''
    const article = findOnYouTube(id)
    const track = (languageCode: string) => ({ baseUrl: `/api/timedtext?v=${id}&lang=${languageCode}`, languageCode })
    const captionTracks = [track('zh'), { ...track('en'), name: { runs: [{ text: 'English [subtitles]' }] } }]
    const player = article ? { captions: { playerCaptionsTracklistRenderer: { captionTracks } } } : {}
    return c.html(`<script>var ytInitialPlayerResponse = ${JSON.stringify(player)};</script>`)
  })
  .get('/api/timedtext', async (c) => {
    const article = findOnYouTube(c.req.query('v'))
    if (!article) return c.notFound()
    const events = (await readLines(c, article, c.req.query('lang'))).map(({ start, end, text }) => ({
      tStartMs: Math.round(start * 1000),
      dDurationMs: Math.round((end - start) * 1000),
      segs: [{ utf8: text }],
    }))
    return c.json({ events })
  })
  .get('/embed/:id', (c) => {
    const article = findOnYouTube(c.req.param('id'))
    return article ? showFilm(c, 'youtube', article) : c.notFound()
  })

/** The same for Bilibili, whose answers have a code of their own. */
const bilibili = new Hono<Env>()
  .get('/x/web-interface/view', (c) => {
    const parts = listOnBilibili(c.req.query('bvid'))
    if (parts.length === 0) return c.json({ code: -404, message: '啥都木有' })
    const pages = parts.map((article, index) => ({ cid: cidOf(article), page: index + 1, part: article.title }))
    return c.json({ code: 0, data: { title: `${parts[0]?.title} …`, pages, pic: parts[0] && pictureOf(parts[0]) } })
  })
  .get('/x/player/v2', (c) => {
    const track = (lan: string) => ({
      lan,
      subtitle_url: `/standins/bilibili/subtitles/${lan}/${c.req.query('cid')}.json`,
    })
    return c.json({ code: 0, data: { subtitle: { subtitles: [track('zh'), track('en')] } } })
  })
  .get('/subtitles/:lan/:name', async (c) => {
    const article = findByCid(c.req.param('name').replace('.json', ''))
    if (!article) return c.notFound()
    const lines = await readLines(c, article, c.req.param('lan'))
    return c.json({ body: lines.map(({ start, end, text }) => ({ from: start, to: end, content: text })) })
  })
  .get('/x/player/playurl', (c) => {
    const article = findByCid(c.req.query('cid'))
    const baseUrl = article && `/assets-host/articles/${article.id}/${soundName(article)}`
    return c.json({ code: 0, data: { dash: { audio: baseUrl ? [{ baseUrl }] : [] } } })
  })
  .get('/player.html', (c) => {
    const { bvid, p = '1' } = c.req.query()
    const article = listOnBilibili(bvid)[Number(p) - 1]
    return article ? showFilm(c, 'bilibili', article) : c.notFound()
  })

/**
 * Stand in for the sites of films: the same answers, with the published articles as films. Here "https://youtu.be/tavrino-001"
 * and "https://www.bilibili.com/video/BV1tavrino01?p=3" can be played.
 */
export const filmStandIns = new Hono<Env>()
  .route('/youtube', youTube)
  .route('/bilibili', bilibili)
  .route('/pictures', pictures)
  .get('/b23/:number', (c) => c.redirect(`https://www.bilibili.com/video/BV1tavrino${c.req.param('number')}?p=1`))
