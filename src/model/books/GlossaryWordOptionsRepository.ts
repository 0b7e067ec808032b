import { boolean, type InferOutput, nullish, string } from 'valibot'
import { parseJson } from '#/base/json'
import type { Services } from '#/base/Services'
import { list, read, record } from '#/base/schema'
import { normalizeLanguageCode } from '#/base/text/normalizeLanguageCode'
import { GlossaryWordOptions } from '#/data/synced/models/GlossaryWordOptions'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { DictMode } from '#/model/profile/DictMode'

/** One answer to choose in a question about a word. */
export type GlossaryWordChoice = InferOutput<typeof choiceSchema>
const choiceSchema = record({
  word: nullish(string(), ''),
  definition: nullish(string(), ''),
  correct: nullish(boolean(), false),
})

/** Nothing but parts of speech, such as "n." or "adj. / adv.". */
const onlyPartsOfSpeech =
  /^(?:(?:(?:n|v|vt|vi|adj|adv|prep|pron|conj|aux|abbr)\.?|(?:num|art|modal|int)\.)\s*(?:[/,;:|、，；：]\s*)?)+$/i

const plain = (text: string) => text.trim().toLowerCase()

/** The answers to choose from: at least two, of which exactly one is right. None when the question can't be asked so. */
export function optionChoices({ word, options }: GlossaryWordOptions): readonly GlossaryWordChoice[] {
  const all = read(list(choiceSchema), parseJson(options))
  const choices = (all.ok ? all.value : []).filter(({ definition }) => {
    const text = definition.trim().replace(/[*_`]/g, '')
    return text !== '' && !onlyPartsOfSpeech.test(text)
  })
  const words = new Set(choices.map((choice) => plain(choice.word)))
  const correct = choices.filter((choice) => choice.correct)
  const isUsable =
    choices.length >= 2 &&
    correct.length === 1 &&
    words.size === choices.length &&
    !words.has('') &&
    plain(correct[0]?.word ?? '') === plain(word)
  return isUsable ? choices : []
}

const known = 500
const asked = 100

/** The answers that questions about words let choose from. */
export class GlossaryWordOptionsRepository {
  static make = ({ get }: Services) => new GlossaryWordOptionsRepository(get(RepositoryService), get(DictMode))

  constructor(
    private readonly repository: Pick<RepositoryService, 'get' | 'dropLocalData'>,
    private readonly dictionary: { readonly dbLanguage: string },
  ) {}

  /** Of what this device has: the newest in the learner's language or, without any, the newest for all languages. */
  async getGlossaryWordOptions(word: string): Promise<GlossaryWordOptions | undefined> {
    const found = await this.repository.get(GlossaryWordOptions, { where: { word }, orderBy: { updatedAt: 'desc' } })
    const sets = found.ok ? found.value : []
    const language = normalizeLanguageCode(this.dictionary.dbLanguage)
    return sets.find(({ lang }) => normalizeLanguageCode(lang) === language) ?? sets.find(({ lang }) => lang === 'all')
  }

  /**
   * Fetches what is missing for coming questions. Nobody waits for what was corrected since the last time: it comes a little
   * later. False when some of what is missing couldn't be had.
   */
  async fetchGlossaryWordOptionsByWords(words: readonly string[], { isForce = false } = {}): Promise<boolean> {
    const missing = new Set(words)
    if (!isForce)
      for (let at = 0; at < words.length; at += known) {
        const found = await this.repository.get(GlossaryWordOptions, { where: { word: words.slice(at, at + known) } })
        if (!found.ok) continue
        for (const { word } of found.value) missing.delete(word)
        this.#fetchCorrections(found.value)
      }
    const wanted = [...missing]
    let isDone = true
    for (let at = 0; at < wanted.length; at += asked) {
      const where = { word: wanted.slice(at, at + asked) }
      const found = await this.repository.get(GlossaryWordOptions, { where }, { policy: 'awaitRemote' })
      isDone &&= found.ok && !found.isOld
    }
    return isDone
  }

  #fetchCorrections(sets: readonly GlossaryWordOptions[]) {
    const [oldest] = sets
      .map(({ updatedAt }) => updatedAt)
      .toSorted((one, other) => Date.parse(one) - Date.parse(other))
    if (!oldest) return
    const where = { word: [...new Set(sets.map(({ word }) => word))], updatedAt: { gt: oldest } }
    void this.repository.get(GlossaryWordOptions, { where }, { policy: 'alwaysHydrate' })
  }

  clearWordOptions() {
    return this.repository.dropLocalData(GlossaryWordOptions)
  }
}
