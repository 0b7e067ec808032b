import { logHandle } from '#/base/log'
import { type Outcome, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { maybe } from '#/base/schema'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import type { ApiFailure } from '#/data/http/ApiFailure'
import { HttpManager } from '#/data/http/HttpManager'
import { type DictionaryEntry, dictionaryEntrySchema } from './DictionaryEntry'
import { ExtraWords } from './ExtraWords'

/** The dictionary at the server. What it explains stays on the phone. */
export class OnlineWords {
  static make = ({ get }: Services) => new OnlineWords(get(HttpManager), get(ExtraWords))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly extraWords: Pick<ExtraWords, 'add'>,
  ) {}

  /**
   * Nothing for a word that the server doesn't know either, or for which it has nothing newer.
   *
   * @param updateTime of the translation that the phone has.
   */
  async request(
    word: string,
    dbLanguage: string,
    updateTime?: number | null,
  ): Promise<Outcome<DictionaryEntry | undefined, ApiFailure>> {
    // Whoever asked shows a failure in its own place, or not at all.
    const path = buildWordResultPath(word, dbLanguage, updateTime)
    const answer = await this.http.ask(path, maybe(dictionaryEntrySchema), { showError: false })
    if (!answer.ok) return answer
    if (!answer.value?.dictId) return success(undefined)
    try {
      await this.extraWords.add(answer.value, dbLanguage, word)
    } catch (exception) {
      logHandle(exception, `"${word}" could not be kept`) // it can still be read now
    }
    return success(answer.value)
  }
}

function buildWordResultPath(word: string, dbLanguage: string, updateTime?: number | null): string {
  const path = `/v2/word/result?word=${encodeURIComponent(word)}&lang=${encodeURIComponent(toLanguageTag(dbLanguage))}`
  return updateTime ? `${path}&updateTime=${updateTime}` : path
}
