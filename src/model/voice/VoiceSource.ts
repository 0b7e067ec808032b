import { toLanguageTag } from '#/base/text/toLanguageTag'

/** How a text is spoken. */
export interface VoiceSettings {
  /** A tag such as "en-GB"; American English when absent. */
  readonly language?: string
  /** The one that the learner has chosen for the dictionary when absent. */
  readonly gender?: 'female' | 'male'
  /** 1 is normal. */
  readonly rateMultiplier?: number
}

/**
 * How the sound comes to the phone: it lies under an address, the server makes it whole, or it can be heard while the
 * server still makes it.
 */
export type VoiceRoutePolicy = 'direct' | 'create' | 'stream'

/** What is to be heard. */
export interface VoiceSource extends VoiceSettings {
  /** The text, or the address; one without a host lies on the server of the recordings. */
  readonly content: string
  readonly routePolicy: VoiceRoutePolicy
  /** Two sources with the same key are the same sound to the views, which show whether theirs plays. */
  readonly key: string
  /** What the server is asked to say when it isn't the content itself. */
  readonly requestText?: string
  /** What the device's own voice says when the server's can't be had; absent for a text that it can say as it is. */
  readonly rawContent?: string
  /** Anything of the caller's. */
  readonly extra?: unknown
}

type Options = Partial<Omit<VoiceSource, 'content' | 'routePolicy' | 'requestText'>>

const source = (routePolicy: VoiceRoutePolicy, content: string, options: Options): VoiceSource => ({
  content,
  routePolicy,
  ...options,
  key: options.key ?? `${content}&${options.language}`,
})

const escapes: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
const spelled = (word: string) => `<spell split-time="300">${word}</spell>`

/** The sounds of words and sentences. */
export const WordVoiceSource = {
  fromText: (content: string, options: Options = {}) => source('create', content, options),

  /** For a long text, which is heard while the server still speaks. */
  fromStream: (content: string, options: Options = {}) => source('stream', content, options),

  /** Any sound that has an address, such as the sample of a voice. */
  fromAddress: (address: string, options: Options = {}) => source('direct', address, { key: address, ...options }),

  /** A recording. With the recorded text as `rawContent` it is heard in another voice where it can't be had. */
  fromID: (id: string, options: Options = {}) => source('direct', `/soundtrack/${id}.mp3`, options),

  /** An example: its recording where there is one. */
  fromSentence: ({ i, s }: { readonly i: string | null; readonly s: string | null }, options: Options = {}) =>
    i
      ? WordVoiceSource.fromID(i, { rawContent: s ?? undefined, ...options })
      : WordVoiceSource.fromText(s ?? '', options),

  /** @param dbLanguage the language of the dictionary that the text is in, such as "zh_CN". */
  fromTranslation: (content: string, dbLanguage: string, options: Options = {}) =>
    source('create', content, { language: toLanguageTag(dbLanguage), ...options }),

  /** The letters of a word, one after the other. */
  fromSpellWord: (word: string, options: Options = {}): VoiceSource => ({
    ...source('create', spelled(word), { rawContent: [...word].join(', '), ...options }),
    requestText: spelled(word.replace(/[&<>]/g, (sign) => escapes[sign] ?? sign)),
  }),
}
