import { unknown } from 'valibot'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { FileUploads } from '#/data/http/FileUploads'
import { HttpManager } from '#/data/http/HttpManager'

/** A mistake in the dictionary. */
export interface WordReport {
  readonly word: string
  /** Empty when the word isn't in the dictionary. */
  readonly dictId: string
  readonly type: string
  readonly text: string
}

/** Tells the makers of the dictionary what is wrong in it. The API client words its own failures for the learner. */
export class WordReports {
  static make = ({ get }: Services) => new WordReports(get(HttpManager), get(FileUploads))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly uploads: Pick<FileUploads, 'uploadImage'>,
  ) {}

  /** The picture goes first; without its address there is no report. Otherwise says which of both failed. */
  async reportError(report: WordReport, picture: File | null): Promise<Outcome<null, 'picture' | 'report'>> {
    const image = picture && (await this.#upload(picture))
    if (image === undefined) return refusal('picture')
    const json = { ...report, image }
    const answer = await this.http.ask('/v1/user/dict/report', unknown(), { method: 'POST', json })
    return answer.ok ? success(null) : refusal('report')
  }

  async #upload(picture: File): Promise<string | undefined> {
    const answer = await this.uploads.uploadImage(picture)
    return answer.ok && typeof answer.value === 'string' ? answer.value : undefined
  }
}
