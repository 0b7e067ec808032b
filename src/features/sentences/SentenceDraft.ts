import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { SentenceTranslations } from '#/model/sentences/SentenceTranslations'
import { limitText, type SplitSentence, splitSentences } from './splitSentences'

interface State {
  readonly text: string
  /** One for each line of the text, those among them that the learner doesn't want after all. */
  readonly sentences: readonly SplitSentence[]
  /** Of a single sentence, which may be written before it. Several have their own. */
  readonly translation: string
  /** The one that is being translated. */
  readonly translating?: string
}

/** Sentences that the learner types or pastes, on their way into a folder. */
export class SentenceDraft extends Store<State> {
  static open = ({ get }: Services) => new SentenceDraft(get(SentenceProvider), get(SentenceTranslations))

  #turn = 0

  constructor(
    private readonly provider: Pick<SentenceProvider, 'addSentences'>,
    private readonly translations: Pick<SentenceTranslations, 'translate'>,
  ) {
    super({ text: '', sentences: [], translation: '', translating: undefined })
  }

  get isSingle(): boolean {
    return this.state.sentences.length < 2
  }

  get wanted(): readonly SplitSentence[] {
    return this.state.sentences.filter(({ isRemoved }) => !isRemoved)
  }

  /** Keeps what fits, and tells what was too much. */
  write(written: string) {
    const { text, excess } = limitText(written)
    this.update({ text, sentences: splitSentences(text, this.state.sentences) })
    return excess
  }

  readonly setTranslation = (translation: string) => this.update({ translation })

  change(sentence: SplitSentence, values: Partial<SplitSentence>) {
    const { sentences } = this.state
    this.update({ sentences: sentences.map((other) => (other === sentence ? { ...other, ...values } : other)) })
  }

  /** One after the other. Those without a translation to be had stay as they are. */
  async translate() {
    const turn = ++this.#turn
    const { wanted } = this
    for (const { text } of wanted) {
      this.update({ translating: text })
      const translation = await this.translations.translate(text)
      if (turn !== this.#turn) return
      if (!translation) continue
      // The learner may have changed the others meanwhile, or left only one of them.
      const same = this.state.sentences.filter((other) => other.text === text)
      if (!this.isSingle) for (const sentence of same) this.change(sentence, { translation })
      else if (wanted.length === 1 || same.length > 0) this.update({ translation })
    }
    this.update({ translating: undefined })
  }

  /** All of them or none. */
  save(folderId: string): Promise<boolean> {
    const { translation } = this.state
    const sentences = this.wanted.map((sentence) => ({
      sentence: sentence.text,
      translation: (this.isSingle ? translation : sentence.translation).trim() || undefined,
      sourceType: 'manual' as const,
    }))
    return this.provider.addSentences(sentences, folderId)
  }

  /** Nobody waits for translations any more. */
  close() {
    this.#turn++
  }
}
