/*
 * Sends a text to the server and hands back the one string in its answer. Translating and
 * improving share one private request, which differs only in the path and sends the text as a
 * form. Translating into a chosen language uses another path, JSON and another answer field.
 * Either way the caller gets an object with ok and value, or the failed answer as it came.
 */
import { string } from 'valibot'
import type { Services } from '#/base/Services'
import { record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'

const textSchema = record({ info: string() })
const translationSchema = record({ translated_text: string() })

/** The server's help with single texts. Callers show its failures. */
export class TextHelp {
  static make = ({ get }: Services) => new TextHelp(get(HttpManager))

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  /** Chinese becomes English, and English Chinese. */
  getTranslatedText = (text: string) => this.#ask('translate', text)

  /** The text without its mistakes. */
  getImprovedText = (text: string) => this.#ask('improve', text)

  /** A single sentence in another language. */
  async translateText(text: string, targetLanguage: string) {
    const answer = await this.http.ask('/v1/app/translate', translationSchema, {
      method: 'POST',
      json: { text, target_language: targetLanguage },
      headers: { 'X-Tavrino-Translate-Source': 'app' },
      expectWrappedResponse: false,
      showError: false,
    })
    // A failed answer is passed on unchanged, so its error still reaches the caller, who has to
    // check ok before reading value.
    return answer.ok ? { ok: true as const, value: answer.value.translated_text } : answer
  }

  async #ask(task: 'translate' | 'improve', text: string) {
    const options = { method: 'POST', form: { text }, showError: false } as const
    const answer = await this.http.ask(`/v1/learn/text/${task}`, textSchema, options)
    return answer.ok ? { ok: true as const, value: answer.value.info } : answer
  }
}
