import type { Clock } from '#/base/Clock'
import { Store } from '#/base/Store'
import type { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import { ArticleSentence } from '#/model/articles/ArticleSentence'
import type { ArticleVoice } from '#/model/sentenceplayer/ArticleVoice'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { Microphone, MicrophoneProblem, RecordedSound, Take } from '#/platform/Microphone'

export interface EchoStep {
  readonly name: 'listen' | 'echo' | 'speak' | 'play'
  readonly durationMs: number
}

interface State {
  /** The sentence that is practised. */
  readonly index: number
  /** The steps of the exercise while it runs by itself, and the present one. */
  readonly steps: readonly EchoStep[]
  readonly stepIndex: number
  /** "preparing" until the microphone is ready: what was said by then would be lost. */
  readonly activity: 'resting' | 'listening' | 'preparing' | 'recording' | 'comparing' | 'practising'
  /** What the learner has said of this sentence. */
  readonly record?: RecordedSound
}

interface Parts {
  readonly voice: Pick<ArticleVoice, 'read' | 'stop' | 'state'>
  readonly microphone: Pick<Microphone, 'record'>
  readonly settings: Pick<LearningPlayerSettingsProvider, 'state' | 'speed'>
  readonly clock: Pick<Clock, 'wait'>
  /** Of the article's own voice, as far as it is known. */
  readonly getLoudness: () => number | undefined
  /** The article or the record can't be heard, or nothing can be recorded. */
  readonly onFailure: (what: 'unheard' | MicrophoneProblem) => void
}

const afterStepMs = 800
const afterSentenceMs = 1000
/** To take a breath, and to look for words. */
const extraSpeakingMs = 3000

/**
 * The exercise in which a learner speaks after an article. Whatever the learner does begins another turn, and what belongs to
 * an earlier one ends in silence: so nothing is recorded that nobody asked for.
 */
export class EchoPractice extends Store<State> {
  #turn = 0
  #take: Take | undefined

  constructor(
    private readonly sentences: readonly ArticleSentence[],
    index: number,
    private readonly parts: Parts,
  ) {
    super({ index, steps: [], stepIndex: 0, activity: 'resting', record: undefined })
  }

  get sentence(): ArticleSentence | undefined {
    return this.sentences[this.state.index]
  }

  /** Ends whatever goes on. */
  readonly rest = () => void this.#begin('resting')

  /** Says the sentence again and again, or no longer does. */
  readonly toggleListening = () => {
    if (this.state.activity === 'listening') this.rest()
    else void this.#listen()
  }

  /** Steps follow by themselves, sentence after sentence, or no longer do. */
  readonly togglePractice = () => {
    if (this.state.activity === 'practising') void this.#listen()
    else void this.#practise()
  }

  readonly toggleRecording = async () => {
    const { activity } = this.state
    if (activity === 'preparing') return this.rest()
    if (activity !== 'recording') {
      if (await this.#record(this.#begin('preparing'))) this.update({ activity: 'recording' })
    } else if (await this.#keep(this.#turn)) this.rest()
  }

  readonly toggleRecord = async () => {
    if (this.state.activity === 'comparing') return this.rest()
    const turn = this.#begin('comparing')
    await this.#playRecord()
    if (turn === this.#turn) this.rest()
  }

  /** Practises another sentence in the same way. */
  readonly goTo = (index: number) => {
    if (!this.sentences[index]) return
    const { activity } = this.state
    this.rest()
    this.update({ index, record: undefined })
    if (activity === 'practising') void this.#practise()
    else if (activity === 'listening') void this.#listen()
  }

  #begin(activity: State['activity']): number {
    const turn = ++this.#turn
    this.parts.voice.stop()
    this.state.record?.stop()
    void this.#take?.end()
    this.#take = undefined
    // What was said in the exercise was for its last step.
    const isOver = this.state.activity === 'practising'
    this.update({ activity, steps: [], stepIndex: 0, ...(isOver && { record: undefined }) })
    return turn
  }

  async #listen() {
    const turn = this.#begin('listening')
    while (turn === this.#turn) if (!(await this.#say(turn))) return
  }

  async #practise() {
    const turn = this.#begin('practising')
    const steps = this.#listSteps()
    this.update({ steps, record: undefined })
    for (const [stepIndex, step] of steps.entries()) {
      if (step.name === 'speak' && !(await this.#record(turn))) return
      this.update({ stepIndex })
      if (step.name === 'play') void this.#playRecord()
      const isSaid = step.name === 'listen' && step.durationMs > 0 // else nobody knows where it is
      const isHeard = !isSaid || this.#say(turn) // to its end, also when the sound comes late
      await this.parts.clock.wait(step.durationMs)
      if (!(await isHeard) || turn !== this.#turn) return
      if (step.name === 'speak' && !(await this.#keep(turn))) return
      await this.parts.clock.wait(afterStepMs)
      if (turn !== this.#turn) return
    }
    await this.parts.clock.wait(afterSentenceMs)
    if (turn !== this.#turn) return
    if (this.state.index < this.sentences.length - 1) this.goTo(this.state.index + 1)
    else this.rest()
  }

  #listSteps(): readonly EchoStep[] {
    const { settings } = this.parts
    const { showAutoEchoWithEcho, showAutoEchoWithPlay } = settings.state
    const heardMs = this.sentence ? ArticleSentence.getDurationMs(this.sentence, settings.speed) : 0
    const spokenMs = Math.round(heardMs * 1.2) + extraSpeakingMs
    return [
      { name: 'listen', durationMs: heardMs },
      ...(showAutoEchoWithEcho ? [{ name: 'echo', durationMs: heardMs } as const] : []),
      { name: 'speak', durationMs: spokenMs },
      ...(showAutoEchoWithPlay ? [{ name: 'play', durationMs: spokenMs } as const] : []),
    ]
  }

  /** Says the sentence once. False when it couldn't be heard to its end. */
  async #say(turn: number): Promise<boolean> {
    const { voice, settings } = this.parts
    const { sentence } = this
    if (sentence && ArticleSentence.getDurationMs(sentence) > 0) {
      const [startMs, endMs] = [Math.round(sentence.start * 1000), Math.round(sentence.end * 1000)]
      const options = { rateMultiplier: settings.speed, extra: { startMs, endMs } }
      await voice.read(WordVoiceSource.fromText(sentence.sentence, options))
      if (turn !== this.#turn) return false
      if (voice.state.status === 'COMPLETED') return true
      if (voice.state.status === 'ERROR') this.parts.onFailure('unheard')
    }
    this.rest()
    return false
  }

  async #record(turn: number): Promise<boolean> {
    this.update({ record: undefined })
    const answer = await this.parts.microphone.record()
    const take = answer.ok ? answer.value : undefined
    if (turn !== this.#turn) {
      void take?.end()
      return false
    }
    this.#take = take
    if (answer.ok) return true
    this.parts.onFailure(answer.error)
    this.rest()
    return false
  }

  async #keep(turn: number): Promise<boolean> {
    const take = this.#take
    if (!take) return false // a second tap, while the first one ends it
    this.#take = undefined
    const record = await take.end()
    if (turn !== this.#turn) return false
    this.update({ record })
    return true
  }

  async #playRecord() {
    await this.state.record?.play(this.parts.getLoudness()).catch(() => this.parts.onFailure('unheard'))
  }
}
