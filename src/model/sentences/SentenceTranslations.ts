import type { Services } from '#/base/Services'
import { TextHelp } from '#/model/articles/TextHelp'
import { DictMode } from '#/model/profile/DictMode'

const most = 100

/** Translates sentences into the language of the learner's dictionary, and remembers the latest ones until the app ends. */
export class SentenceTranslations {
  static make = ({ get }: Services) => new SentenceTranslations(get(TextHelp), get(DictMode))

  /** The one that was asked for last stands last. One on its way serves all who ask for it. */
  readonly #known = new Map<string, Promise<string | undefined>>()

  constructor(
    private readonly help: Pick<TextHelp, 'translateText'>,
    private readonly dictionary: { readonly dbLanguage: string },
  ) {}

  /** Empty when there is none. Nothing when nobody can be asked now. */
  translate(sentence: string): Promise<string | undefined> {
    const text = sentence.trim()
    const language = this.dictionary.dbLanguage
    const key = JSON.stringify([text, language])
    const translation = this.#known.get(key) ?? this.#fetch(text, language)
    this.#known.delete(key)
    this.#known.set(key, translation)
    void translation.then((found) => {
      if (!found && this.#known.get(key) === translation) this.#known.delete(key) // the next try may succeed
    })
    const [oldest] = this.#known.keys()
    if (this.#known.size > most && oldest !== undefined) this.#known.delete(oldest)
    return translation
  }

  async #fetch(text: string, language: string): Promise<string | undefined> {
    const answer = await this.help.translateText(text, language)
    if (answer.ok) return answer.value.trim()
    return answer.error.kind === 'unreached' ? undefined : ''
  }
}
