import { isJsonObject, type JsonObject } from '#/base/json'
import { logWarning } from '#/base/log'
import { Store } from '#/base/Store'
import { isRTL } from './languages'
import { type Argument, fillPlaceholders } from './sprintf'
import { startTexts } from './startTexts'

/** Every text of the interface: its English wording, or "domain.key" where one wording needs several translations. */
export type TextKey = keyof typeof import('../../public/assets/l10n/intl_en.json')

export type Sprintf = (key: TextKey, ...values: Argument[]) => string

interface State {
  readonly localeCode: string
  /** Looks a text up in the language shown: a new function with each language, so that views draw again. */
  readonly sprintf: Sprintf
}

/** The string tables, each loaded when its language is first shown, and the lookup in them. */
export class AppLocalizations extends Store<State> {
  readonly #tables = new Map<string, JsonObject>()
  #turn = 0

  /** @param read gives the text of a table file such as "intl_en.json", or fails. */
  constructor(private readonly read: (fileName: string) => Promise<string>) {
    super({ localeCode: 'en', sprintf: (key, ...values) => fillPlaceholders(key, values) })
  }

  /** The other languages fall back on English, so it is there before any of them is chosen. */
  async ensureEnLoaded(): Promise<void> {
    if (!this.#tables.has('en')) this.#tables.set('en', await this.#readTable('en'))
    this.#show(this.state.localeCode)
  }

  /** Loads a language once and shows it. One whose table can't be read shows English. */
  async load(localeCode: string): Promise<void> {
    const turn = ++this.#turn
    if (!this.#tables.has(localeCode)) {
      try {
        this.#tables.set(localeCode, await this.#readTable(localeCode))
      } catch (exception) {
        logWarning(`No string table for ${localeCode}`, { exception })
      }
    }
    if (turn === this.#turn) this.#show(localeCode)
  }

  /** Whether the language shown has its own texts. Without its table it stands in English. */
  get isLoaded(): boolean {
    return this.#tables.has(this.state.localeCode)
  }

  /** Whether English is there too, for what that language lacks. */
  get isComplete(): boolean {
    return this.isLoaded && this.#tables.has('en')
  }

  text(key: string): string {
    return this.#lookupText(this.state.localeCode, key) ?? this.#lookupText('en', key) ?? key
  }

  #show(localeCode: string) {
    const isEnglish = (key: string) => this.#lookupText(localeCode, key) === undefined
    this.update({
      localeCode,
      sprintf: (key, ...values) => {
        if (!isEnglish(key)) return fillPlaceholders(this.text(key), values, localeCode)
        const text = fillPlaceholders(this.text(key), values)
        // English between Arabic keeps its own order: "20 words", not "words 20".
        return isRTL(localeCode) ? `\u2066${text}\u2069` : text
      },
    })
  }

  #lookupText(localeCode: string, key: string): string | undefined {
    const table = this.#tables.get(localeCode) ?? startTexts[localeCode]
    if (!table || !Object.hasOwn(table, key) || table[key] === null) return undefined
    return String(table[key])
  }

  async #readTable(localeCode: string): Promise<JsonObject> {
    const table: unknown = JSON.parse(await this.read(`intl_${localeCode}.json`))
    if (!isJsonObject(table)) throw new TypeError('not a JSON object')
    return table
  }
}
