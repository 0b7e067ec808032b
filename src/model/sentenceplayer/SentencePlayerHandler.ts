import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { resolveArtwork } from '#/model/articleplayer/ArticlePlayerHandler'
import { DictMode } from '#/model/profile/DictMode'
import { LastOpenedProvider } from '#/model/reading/LastOpenedProvider'
import { generateDataSourceKey } from '#/model/reading/PlayPositions'
import { type PlayedSound, ReadingHandler, type ReadingParts } from '#/model/reading/ReadingHandler'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { type VoiceSource, WordVoiceSource } from '#/model/voice/VoiceSource'
import type { MediaItem } from '#/platform/MediaControls'
import { ArticleVoice } from './ArticleVoice'
import { findCommonArticleId, getSentenceSegment } from './articleSegments'
import { SentencePlaybackSettingsProvider } from './SentencePlaybackSettingsProvider'

export type PlayedSentence = Pick<
  UserSentenceBookSentence,
  'id' | 'sentence' | 'translation' | 'sourceType' | 'sourceId' | 'sourcePosition'
>

/** Where the learner left a list of sentences. */
type Positions = Pick<LastOpenedProvider, 'getPosition' | 'savePosition'>

interface SentencePlayerOptions {
  /** Where it begins; where the learner stopped the last time when absent. */
  readonly initialIndex?: number
  /** Has the recordings of the sentences. They are spoken without it. */
  readonly recording?: Pick<ArticleVoice, 'borrow' | 'read' | 'stop' | 'state'>
  /** What the phone shows meanwhile, in place of the app's picture. */
  readonly artwork?: string
}

const album = 'Sentences'
const needsNoFetching = { findMissing: async () => [], fetchNow: async () => true, preload: async () => {} }

/** Reads sentences aloud, each with its translation, or plays them from the recording of their article. */
export class SentencePlayerHandler extends ReadingHandler {
  static open = (services: Services, { sentences, initialIndex, sourceMode }: SentencePlayerParams) => {
    const { get } = services
    const articleId = sourceMode === 'article' ? findCommonArticleId(sentences) : undefined
    const player = articleId && get(ArticlePlayer)
    const isLoaded = player && player.article?.id === articleId
    return new SentencePlayerHandler(
      sentences,
      get(SentencePlaybackSettingsProvider),
      get(DictMode),
      get(LastOpenedProvider),
      ReadingHandler.getParts(services),
      {
        initialIndex,
        recording: isLoaded ? new ArticleVoice(player, get(Clock), articleId) : undefined,
        artwork: isLoaded ? resolveArtwork(player.cover) : undefined,
      },
    )
  }

  readonly #recording: SentencePlayerOptions['recording']
  readonly #artwork: string | undefined
  readonly #savePosition: () => void

  constructor(
    private readonly sentences: readonly PlayedSentence[],
    private readonly sentenceSettings: Pick<SentencePlaybackSettingsProvider, 'state' | 'reading'>,
    private readonly dictionary: { readonly dbLanguage: string },
    positions: Positions,
    parts: Omit<ReadingParts, 'positions'>,
    { initialIndex, recording, artwork }: SentencePlayerOptions = {},
  ) {
    const settings = {
      get state() {
        return sentenceSettings.reading
      },
    }
    const ids = sentences.map(({ id }) => id)
    const last = Math.max(0, ids.length - 1)
    const key = ids.length > 0 ? generateDataSourceKey(ids, 'sentence_player') : 'sentence_player'
    super({ count: ids.length, key, isHeardWhole: true }, settings, {
      ...parts,
      ...(recording && { voice: recording, preloader: needsNoFetching }),
      positions: {
        get: () => Math.min(Math.max(0, Math.trunc(initialIndex ?? positions.getPosition(key))), last),
        set: (_, index) => positions.savePosition(key, index),
      },
    })
    this.#recording = recording
    this.#artwork = artwork
    this.#savePosition = () => positions.savePosition(key, this.state.index)
  }

  /** For the page, from its first drawing to its end: after that, nothing is heard. */
  readonly attend = (): Off => {
    this.#savePosition() // what was only looked at counts, too
    const giveBack = this.#recording?.borrow()
    return () => {
      this.stop()
      giveBack?.()
    }
  }

  protected override async listSounds(index: number): Promise<readonly PlayedSound[]> {
    const sentence = this.sentences[index]
    if (!sentence) return []
    const { speedMultiplier, readTranslationEnable } = this.sentenceSettings.state
    const options = { rateMultiplier: Number(speedMultiplier) }
    const item = this.describe(index)
    const say = (source: VoiceSource) => ({ source, item })
    if (this.#recording)
      return [say(WordVoiceSource.fromText(sentence.sentence, { ...options, extra: getSentenceSegment(sentence) }))]
    const { translation } = sentence
    const sounds = [say(WordVoiceSource.fromText(sentence.sentence, options))]
    if (!readTranslationEnable || !translation) return sounds
    const source = WordVoiceSource.fromTranslation(translation, this.dictionary.dbLanguage, options)
    return [...sounds, { source, item: { ...item, title: translation } }]
  }

  protected override describe(index: number): MediaItem {
    const { sentence = '', translation } = this.sentences[index] ?? {}
    return { title: sentence, album, artwork: this.#artwork, ...(translation && { artist: translation }) }
  }
}
