import { boolean, string } from 'valibot'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { list, read, record } from '#/base/schema'
import type { TextKey } from '#/i18n/AppLocalizations'
import { LearnerPreferences } from '#/model/profile/LearnerPreferences'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import { SentenceTranslations } from '#/model/sentences/SentenceTranslations'
import type { Preferences } from '#/platform/Preferences'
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

const draftKey = 'sentence_draft'
const sentenceSchema = record({ text: string(), translation: string(), isRemoved: boolean() })
const draftSchema = record({ text: string(), sentences: list(sentenceSchema), translation: string() })

/** Why a sentence gets no translation, and what the learner is told. */
export const translationProblems = {
  missing: 'No translation was found. You can write one yourself.',
  unreached: 'Check your connection and try again.',
} as const satisfies Record<string, TextKey>
type TranslationProblem = keyof typeof translationProblems

/** Sentences that the learner types or pastes, on their way into a folder. Until they are there, the phone keeps them. */
export class SentenceDraft extends Store<State> {
  static open = ({ get }: Services) =>
    new SentenceDraft(get(SentenceProvider), get(SentenceTranslations), get(LearnerPreferences))

  #turn = 0
  readonly #stopKeeping: Off

  constructor(
    private readonly provider: Pick<SentenceProvider, 'addSentences'>,
    private readonly translations: Pick<SentenceTranslations, 'translate'>,
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson' | 'remove'>,
  ) {
    const kept = read(draftSchema, preferences.getJson(draftKey))
    super({ text: '', sentences: [], translation: '', ...(kept.ok && kept.value), translating: undefined })
    this.#stopKeeping = this.subscribe(() => {
      const { text, sentences, translation } = this.state
      preferences.setJson(draftKey, { text, sentences, translation })
    })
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

  /** One after the other. Those without a translation stay as they are. Tells why there are such. */
  async translate(): Promise<TranslationProblem | undefined> {
    const turn = ++this.#turn
    let problem: TranslationProblem | undefined
    const { wanted } = this
    for (const { text } of wanted) {
      this.update({ translating: text })
      const translation = await this.translations.translate(text)
      if (turn !== this.#turn) return undefined
      if (!translation) problem = translation === undefined ? 'unreached' : 'missing'
      if (problem === 'unreached') break
      if (!translation) continue
      // The learner may have changed the others meanwhile, or left only one of them.
      const same = this.state.sentences.filter((other) => other.text === text)
      if (!this.isSingle) for (const sentence of same) this.change(sentence, { translation })
      else if (wanted.length === 1 || same.length > 0) this.update({ translation })
    }
    this.update({ translating: undefined })
    return problem
  }

  /** All of them or none. */
  async save(folderId: string): Promise<boolean> {
    const { translation } = this.state
    const sentences = this.wanted.map((sentence) => ({
      sentence: sentence.text,
      translation: (this.isSingle ? translation : sentence.translation).trim() || undefined,
      sourceType: 'manual' as const,
    }))
    const isKept = await this.provider.addSentences(sentences, folderId)
    if (isKept) {
      this.#stopKeeping()
      this.preferences.remove(draftKey)
    }
    return isKept
  }

  /** Nobody waits for translations any more. */
  close() {
    this.#turn++
    this.#stopKeeping()
  }
}
