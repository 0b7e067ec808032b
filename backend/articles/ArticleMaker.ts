import type { FilmLink } from '#/model/articles/FilmLink'
import { workFor } from '../asking'
import { lend } from '../files/Files'
import type { FilmSites } from '../films/FilmSites'
import { isChinese } from '../language/isChinese'
import type { Language } from '../language/Language'
import { ModelError } from '../language/modelServer'
import { type PlacedSentence, splitParts } from '../language/splitSentences'
import { type TimedSentence, timeSentences } from '../language/timing'
import type { Room } from '../Room'
import type { Speech } from '../speech/Speech'
import type { VoiceSamples } from '../speech/VoiceSamples'
import type { Uploads } from '../Uploads'
import { type ArticleFiles, sentencesName, soundName } from './ArticleFiles'
import type { ArticleJob, ArticleJobs } from './ArticleJobs'
import type { ArticleShelves, Failure, Source, StoredArticle } from './ArticleShelves'
import { pairLanguages } from './pairLanguages'
import { published, publishedTranslations } from './published'
import { describeSentences, divideText, placeHeard } from './sentences'
import { joinSubtitles, matchSubtitles, readSubtitles } from './subtitles'

/** What the learner is told, instead of an article. */
class CannotMake extends Error {
  constructor(readonly failure: Failure) {
    super(failure)
  }
}

const readFailure = (error: unknown): Failure =>
  error instanceof CannotMake ? error.failure : error instanceof ModelError ? 'serverBusy' : 'unknown'

const hasEnglish = (text: string) => /[a-z]{2}/i.test(text)

type FilmSource = Extract<Source, { kind: 'film' }>

/** Most of the time they wait for other servers, or for each other's sound. */
const mostAtOnce = 12
/** A long text takes an hour, also after its learner has deleted it: others needn't wait for that. */
const mostOfNetwork = 4
const beatMs = 5000
/** An article during which the server ended so often is to blame for it. */
const mostTries = 3

interface App {
  readonly room: Pick<Room, 'takeSpeech'>
  readonly shelves: ArticleShelves
  readonly jobs: ArticleJobs
  readonly language: Language
  readonly speech: Pick<Speech, 'narrate'>
  readonly films: Pick<FilmSites, 'readSubtitles' | 'openSound' | 'openPicture'>
  readonly voiceSamples: Pick<VoiceSamples, 'findVoice'>
  /** The learners' recordings. */
  readonly uploads: Pick<Uploads, 'open'>
  readonly files: ArticleFiles
  /** Whether published articles are made before somebody opens them. */
  readonly isEager: boolean
}

/** Makes articles of what learners bring, several at a time: sound, sentences with the times of their words, and Chinese. */
export class ArticleMaker {
  #isClosed = false
  /** By the ids of their articles. */
  readonly #atWork = new Map<string, { readonly network: string; readonly end: Promise<void> }>()
  #looking: Promise<void> = Promise.resolve()
  /** Also for what another server had begun, or had no time for. */
  readonly #beat: NodeJS.Timeout
  readonly #preparing = new Map<string, Promise<void>>()

  constructor(private readonly app: App) {
    this.#beat = setInterval(() => this.#stayAtWork(), beatMs)
    this.#beat.unref()
    this.wake()
  }

  /** There is something to make. */
  wake() {
    this.#looking = this.#looking
      .then(() => this.#begin())
      .catch((error) => console.warn('No article can be begun now:', error))
  }

  /** Makes the files of a published article, unless they are there. */
  prepare(id: string): Promise<void> {
    const article = published.get(id)
    if (!article || this.app.files.isPrepared(article)) return Promise.resolve()
    const known = this.#preparing.get(id)
    if (known !== undefined) return known
    const running = this.#narrate(article, publishedTranslations.get(id))
      .then(() => {})
      .finally(() => this.#preparing.delete(id)) // after a failure, the next one who wants it tries again
    this.#preparing.set(id, running)
    return running
  }

  /** What a learner has in the list may be opened next. */
  async prepareSoon(ids: readonly string[]) {
    if (this.app.isEager) for (const id of ids) await this.prepare(id).catch((error) => console.warn(error))
  }

  /** What is being made is made again by another server, or at the next start. */
  async close() {
    this.#isClosed = true
    clearInterval(this.#beat)
    await this.#looking
    await Promise.all([...this.#atWork.values()].map(({ end }) => end))
    await this.app.jobs.giveBack().catch((error) => console.warn('Articles wait for a moment:', error))
  }

  #stayAtWork() {
    if (this.#atWork.size > 0)
      this.app.jobs
        .extend([...this.#atWork.keys()])
        .catch((error) => console.warn('Another server may make the same article:', error))
    this.wake()
  }

  async #begin() {
    while (!this.#isClosed && this.#atWork.size < mostAtOnce) {
      const job = await this.app.jobs.take(this.#busyNetworks)
      if (!job) return
      const { articleId, asker } = job
      const end = this.#make(job)
        // It is made again soon.
        .catch((error) => console.warn(`The article ${articleId} can't be saved:`, error))
        .then(() => {
          this.#atWork.delete(articleId)
          this.wake()
        })
      this.#atWork.set(articleId, { network: asker.network, end })
    }
  }

  /** Those that have enough at work here. */
  get #busyNetworks(): readonly string[] {
    const networks = [...this.#atWork.values()].flatMap(({ network }) => network || [])
    return networks.filter((network) => networks.filter((other) => other === network).length >= mostOfNetwork)
  }

  async #make({ articleId, asker, tries }: ArticleJob) {
    const { shelves } = this.app
    const article = await shelves.findAny(articleId)
    if (!article) return
    const change = await workFor(asker, () => this.#tryToMake(article, tries))
    if (this.#isClosed) return
    await shelves.finish(article, change)
    // The learner was quicker: nothing of it stays.
    if (!(await shelves.has(article))) await shelves.removeFiles(article)
  }

  async #tryToMake(article: StoredArticle, tries: number): Promise<Partial<StoredArticle>> {
    try {
      if (tries > mostTries) throw new Error(`The server has ended ${mostTries} times meanwhile`)
      const { kind } = article.source
      const isHeard = kind === 'recording' || kind === 'film'
      const change = isHeard ? await this.#hearRecording(article) : await this.#speakText(article)
      return { ...change, status: 'DONE', failure: null }
    } catch (error) {
      if (!this.#isClosed && !(error instanceof CannotMake))
        console.warn(`The article ${article.id} can't be made:`, error)
      return { status: 'FAILED', failure: readFailure(error) }
    }
  }

  async #speakText(article: StoredArticle): Promise<Partial<StoredArticle>> {
    const { language, shelves } = this.app
    let { content } = article
    let translations: readonly string[] | undefined
    if (article.source.kind === 'story' && !content) {
      const story = await language.tellStory(
        article.source.wish,
        article.vocabularyLevel ?? 'A2',
        await shelves.storiesOf(article),
      )
      if (!story) throw new CannotMake('noStory')
      content = story.sentences.join('\n')
      await shelves.change(article, { content, title: story.title, titleZh: story.titleZh || null })
      translations = story.translations
    }
    if (language.servers.chat && isChinese(content)) {
      content = await language.writeInEnglish(content, article.vocabularyLevel ?? 'B1')
      await shelves.change(article, { content })
    }
    if (!hasEnglish(content)) throw new CannotMake('noEnglish')
    if (!this.app.room.takeSpeech(content)) throw new CannotMake('serverBusy')
    const revision = article.revision + 1
    const made = { ...article, content, revision }
    const { duration } = await this.#narrate(made, translations)
    return { revision, duration }
  }

  async #hearRecording(article: StoredArticle): Promise<Partial<StoredArticle>> {
    const { source } = article
    const heard =
      (await this.#hearCorrected(article)) ??
      (source.kind === 'recording' ? await this.#hearFile(article, source.file) : await this.#hearFilm(article))
    const { sentences, text, times } = placeHeard(heard)
    if (!hasEnglish(text)) throw new CannotMake('nothingSaid')
    const known = await this.#readChinese(article, heard)
    const translations = known ?? (await this.#translate(sentences.map(({ sentence }) => sentence)))
    const made = { ...article, revision: article.revision + 1 }
    const more = source.kind === 'film' ? await this.#replaceFilm(made, source, heard) : {}
    const described = describeSentences(sentences, translations, times)
    await this.app.files.write(made, sentencesName(made), JSON.stringify(described))
    return { revision: made.revision, content: text, duration: heard.at(-1)?.end ?? null, ...more }
  }

  /** For learners who can't reach the site of a film: its picture, and a voice that says the same at the same times. */
  async #replaceFilm(made: StoredArticle, { pictureUrl }: FilmSource, heard: readonly TimedSentence[]) {
    const { files, films, speech } = this.app
    const lines = heard.map(({ sentence }) => splitParts(sentence))
    const { mp3, duration } = await speech.narrate(lines, await this.#voiceOf(made), heard)
    await files.write(made, soundName(made), mp3)
    const picture = pictureUrl ? await films.openPicture(pictureUrl).catch(() => undefined) : undefined
    if (!picture) return { duration }
    const name = `picture.${picture.type.replace('image/', '')}`
    await files.write(made, name, new Uint8Array(await picture.arrayBuffer()))
    return { duration, picture: name }
  }

  /** Subtitles in Chinese are better than any translation of single sentences. */
  async #readChinese({ source, subtitles, from, fromId }: StoredArticle, heard: readonly TimedSentence[]) {
    const readSite = () => this.app.films.readSubtitles(from as FilmLink['from'], fromId ?? '', 'zh')
    // An article is worth having without them, too.
    const lines =
      source.kind === 'recording' ? readSubtitles(subtitles).chinese : await readSite().catch(() => undefined)
    return lines?.length ? matchSubtitles(heard, lines) : undefined
  }

  async #hearFile({ subtitles }: StoredArticle, file: string): Promise<readonly TimedSentence[]> {
    const { english } = readSubtitles(subtitles)
    if (english.length > 0) return joinSubtitles(english)
    const recording = this.app.language.servers.hearing && (await this.app.uploads.open(file))
    const heard = recording && (await lend(recording, (blob) => this.app.language.listen(blob, file)))
    if (!heard) throw new CannotMake('noListener')
    return heard
  }

  /** By its subtitles. Without any, it is written down where the site gives its sound away. */
  async #hearFilm({ from, fromId }: StoredArticle): Promise<readonly TimedSentence[]> {
    const { films, language } = this.app
    const film = [from as FilmLink['from'], fromId ?? ''] as const
    const subtitles = await films.readSubtitles(...film, 'en')
    if (subtitles) return joinSubtitles(subtitles)
    const sound = language.servers.hearing && (await films.openSound(...film))
    const heard = sound && (await language.listen(sound, 'film.m4a'))
    if (!heard) throw new CannotMake('noSubtitles')
    return heard
  }

  /** What the learner has made of the words that were heard, at their times. Nothing when they are as they were. */
  async #hearCorrected(article: StoredArticle): Promise<TimedSentence[] | undefined> {
    const { content: text, revision } = article
    if (revision === 0 || !text) return undefined
    const sentences = await this.app.files.readSentences(article)
    if (text === sentences.map(({ sentence }) => sentence).join('\n')) return undefined
    const words = sentences.flatMap(({ parts }) => parts ?? []).map(({ part, ...time }) => ({ ...time, word: part }))
    return timeSentences({ text, words })
  }

  async #narrate(article: StoredArticle, known?: readonly string[]) {
    const { source, content } = article
    const all = divideText(content, source.kind === 'story' || (source.kind === 'text' && source.isManualFormat))
    const pairs = known ? undefined : pairLanguages(content, all)
    const sentences = pairs?.sentences ?? all
    const lines = sentences.map(({ sentence }) => splitParts(sentence))
    const [translations, { mp3, duration, times }] = await Promise.all([
      known ?? pairs?.translations ?? this.#translateAgain(article, sentences),
      this.#voiceOf(article).then((voice) => this.app.speech.narrate(lines, voice)),
    ])
    await this.app.files.write(article, soundName(article), mp3)
    // It comes last: where it is, the sound is as well.
    await this.app.files.write(
      article,
      sentencesName(article),
      JSON.stringify(describeSentences(sentences, translations, times)),
    )
    return { duration }
  }

  #voiceOf({ ownerId, voice }: StoredArticle) {
    return this.app.voiceSamples.findVoice(ownerId, voice)
  }

  /** A sentence that can't be translated keeps the Chinese that it had before the learner corrected another one. */
  async #translateAgain(article: StoredArticle, sentences: readonly PlacedSentence[]) {
    const before = { ...article, revision: article.revision - 1 }
    const old = before.revision > 0 ? await this.app.files.readSentences(before).catch(() => []) : []
    const known = new Map(old.map(({ sentence, translation }) => [sentence, translation]))
    const translations = await this.#translate(sentences.map(({ sentence }) => sentence))
    return sentences.map(({ sentence }, index) => translations[index] || (known.get(sentence) ?? ''))
  }

  /** An article is worth having without its Chinese, too. */
  async #translate(sentences: readonly string[]): Promise<readonly string[]> {
    try {
      return await this.app.language.translateSentences(sentences)
    } catch (error) {
      console.warn('An article has no Chinese:', error)
      return []
    }
  }
}
