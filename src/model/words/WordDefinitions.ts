import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { normalizeWordForMatch } from '#/base/text/words'
import { DictMode } from '#/model/profile/DictMode'
import type { Word } from './Word'
import { WordRepository } from './WordRepository'

interface State {
  /** By the form for comparing; null for a word that the dictionary doesn't know. */
  readonly words: ReadonlyMap<string, Word | null>
}

/** What the dictionary says of the words in long lists. Each is looked up when its row comes in sight. */
export class WordDefinitions extends Store<State> {
  static make = ({ get }: Services) => new WordDefinitions(get(WordRepository), get(DictMode))

  /** As they are written, those of one moment together. */
  readonly #wanted = new Set<string>()

  constructor(
    private readonly dictionary: Pick<WordRepository, 'getWords' | 'wordDetailsUpdates'>,
    private readonly dictMode: Pick<DictMode, 'subscribe' | 'dbLanguage'>,
  ) {
    super({ words: new Map() })
    dictMode.subscribe(() => this.forget())
    // Somebody has looked a word up, perhaps online.
    dictionary.wordDetailsUpdates.subscribe(() => {
      const { word, dictLanguage, wordInfo } = dictionary.wordDetailsUpdates.value ?? {}
      if (word && wordInfo?.description?.trim() && dictLanguage === dictMode.dbLanguage) this.#add([[word, wordInfo]])
    })
  }

  want(word: string) {
    if (this.state.words.has(normalizeWordForMatch(word))) return
    this.#wanted.add(word)
    if (this.#wanted.size === 1) queueMicrotask(() => void this.#lookUp())
  }

  /** The dictionary's files or its language have changed: what is in sight is looked up again. */
  forget() {
    this.update({ words: new Map() })
  }

  async #lookUp(): Promise<void> {
    const words = [...this.#wanted]
    this.#wanted.clear()
    const { dbLanguage } = this.dictMode
    try {
      const found = await this.dictionary.getWords(words)
      if (dbLanguage === this.dictMode.dbLanguage)
        this.#add(words.map((word, index) => [word, found[index] ?? null] as const))
    } catch (exception) {
      logHandle(exception, 'Error loading word detail')
    }
  }

  #add(found: readonly (readonly [string, Word | null])[]) {
    const added = found.map(([word, info]) => [normalizeWordForMatch(word), info] as const)
    this.update({ words: new Map([...this.state.words, ...added]) })
  }
}
