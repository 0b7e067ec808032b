import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { DictMode } from '#/model/profile/DictMode'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { type VoiceSettings, type VoiceSource, WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { DeviceSpeech } from '#/platform/DeviceSpeech'
import { BrowserSoundPlayer } from '#/platform/SoundPlayer'
import { MessageInfo } from './MessageInfo'
import { prepareTextForRendering } from './prepareTextForRendering'
import { takeSentences, toSpokenText, withoutAddresses } from './spokenText'

/** Where the time went before a reply is heard, for the log: a spoken question has to be sent first. */
export interface ChatTtsPlaybackTiming {
  readonly voiceUploadMs?: number
  readonly aiFirstTokenMs?: number
  readonly voiceMessageStartedAtMs?: number
}

interface State {
  /** Of the sentence that is spoken now, or was last. */
  readonly status: 'stopped' | 'buffering' | 'playing' | 'completed' | 'failed'
}

interface Sentence {
  readonly seq: number
  readonly source: VoiceSource
}

/** Anything but a space keeps the language: names and examples stand within Chinese explanations. */
const languageOf = (text: string) => (/\p{Script=Han}/u.test(text) ? 'zh-CN' : undefined)

/**
 * Reads a reply aloud while it grows: each sentence as soon as it is whole, while the next one is being fetched. It speaks
 * what the reply has gained since it last looked, so nothing is left out and nothing comes twice.
 */
export class ChatTtsPlaybackController extends Store<State> {
  static open = ({ get }: Services) => {
    const files = get(VoiceFiles)
    const floor = get(SoundFloor)
    const voice = new WordVoicePlayer(new BrowserSoundPlayer(), get(DeviceSpeech), files, get(DictMode), floor)
    return new ChatTtsPlaybackController(voice, files, floor, get(Clock))
  }

  #reply: string | undefined
  /** How much of the reply has been cut into sentences. */
  #taken = ''
  #isWhole = false
  #nextSeq = 0
  #queue: readonly Sentence[] = []
  #prefetched: Sentence | undefined
  #isSpeaking = false
  /** Those that are followed no more. */
  readonly #over = new Set<string>()
  #giveBack: Off = () => {}
  #timing: ChatTtsPlaybackTiming = {}

  constructor(
    private readonly voice: Pick<WordVoicePlayer, 'read' | 'stop' | 'state' | 'subscribe'>,
    private readonly files: Pick<VoiceFiles, 'prepareAudio'>,
    private readonly floor: Pick<SoundFloor, 'takeForMoment'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    super({ status: 'stopped' })
  }

  /** For every change of a reply. One that was stopped stays silent. */
  speak(reply: MessageInfo, voice: VoiceSettings = {}, timing: ChatTtsPlaybackTiming = {}) {
    const key = MessageInfo.keyOf(reply)
    if (reply.messageType !== 'text' || this.#over.has(key)) return
    if (key !== this.#reply) {
      this.stop('replace')
      this.#reply = key
      this.#taken = ''
      this.#isWhole = false
      this.#nextSeq = 0
    }
    this.#timing = timing
    const isFinal = !MessageInfo.isActiveStream(reply)
    const text = withoutAddresses(prepareTextForRendering(MessageInfo.getText(reply), !isFinal))
    if (text.startsWith(this.#taken)) {
      const { sentences, remainder } = takeSentences(text.slice(this.#taken.length), isFinal)
      this.#taken = text.slice(0, text.length - remainder.length)
      this.#queue = [...this.#queue, ...sentences.flatMap((sentence) => this.#toSpeech(key, sentence, voice))]
    } else log(`chat_tts_sentence_queue status=final_mismatch message_id=${key} final_length=${text.length}`)
    this.#isWhole = isFinal
    if (isFinal) this.#over.add(key)
    this.#prefetch()
    if (!this.#isSpeaking) void this.#speakQueue()
  }

  /** Also for the moment when something else wants to be heard. */
  stop(reason = 'other_sound') {
    if (this.#reply === undefined) return
    this.#over.add(this.#reply)
    log(`chat_tts_playback status=stopped reason=${reason} message_id=${this.#reply}`)
    this.#reply = undefined
    this.#queue = []
    this.voice.stop()
    this.#end('stopped')
  }

  #toSpeech(key: string, sentence: string, voice: VoiceSettings): Sentence[] {
    const text = toSpokenText(sentence) || sentence
    if (!/[\p{L}\p{N}]/u.test(text)) return []
    const seq = this.#nextSeq++
    const options = { ...voice, language: voice.language ?? languageOf(text), key: `chat_auto_tts_${key}_${seq}` }
    return [{ seq, source: WordVoiceSource.fromStream(text, options) }]
  }

  #prefetch() {
    const [next] = this.#queue
    if (!next || next === this.#prefetched || !this.#isSpeaking) return
    this.#prefetched = next
    void this.files.prepareAudio(next.source).catch(() => {}) // its turn comes, and then it is asked for again
  }

  async #speakQueue() {
    const reply = this.#reply
    for (let next = this.#queue[0]; next; next = this.#queue[0]) {
      if (!this.#isSpeaking) this.#giveBack = this.floor.takeForMoment(this)
      this.#isSpeaking = true
      this.#queue = this.#queue.slice(1)
      this.#prefetch()
      const status = await this.#read(next)
      if (reply !== this.#reply) return // something else is said by now
      this.update({ status })
    }
    if (this.#isSpeaking) this.#end(this.state.status)
    if (this.#isWhole) this.#reply = undefined
  }

  async #read(sentence: Sentence): Promise<'completed' | 'failed'> {
    const askedAt = this.clock.now()
    this.update({ status: 'buffering' })
    this.#logMetric('sentence_tts_request_start', sentence)
    const unfollow = this.voice.subscribe(() => {
      if (this.voice.state.status !== 'PLAYING' || this.state.status === 'playing') return
      this.update({ status: 'playing' })
      const { voiceMessageStartedAtMs: start } = this.#timing
      this.#logMetric('sentence_playing', sentence, {
        tts_play_start_ms: this.clock.now() - askedAt,
        total_to_first_audio_ms: start && this.clock.now() - start,
      })
    })
    await this.voice.read(sentence.source)
    unfollow()
    const { status, problem } = this.voice.state
    this.#logMetric(status === 'ERROR' ? 'sentence_failed' : 'sentence_completed', sentence)
    // A language for which the phone has no voice can only be read, each time: that is no news.
    return status === 'ERROR' && problem !== 'no-voice' ? 'failed' : 'completed'
  }

  #end(status: State['status']) {
    this.#isSpeaking = false
    this.#giveBack()
    this.#giveBack = () => {}
    this.update({ status })
  }

  #logMetric(status: string, { seq, source }: Sentence, times: Readonly<Record<string, number | undefined>> = {}) {
    const { voiceUploadMs: voice_upload_ms, aiFirstTokenMs: ai_first_token_ms } = this.#timing
    const facts = {
      status,
      message_id: this.#reply,
      sentence_seq: seq,
      text_length: source.content.length,
      voice_upload_ms,
      ai_first_token_ms,
      ...times,
    }
    const words = Object.entries(facts).flatMap(([name, value]) => (value === undefined ? [] : `${name}=${value}`))
    log(['chat_tts_first_audio_metric', ...words].join(' '))
  }
}
