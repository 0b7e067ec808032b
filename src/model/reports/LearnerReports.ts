import { unknown } from 'valibot'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import { FileUploads } from '#/data/uploads/FileUploads'

/** A mistake in the dictionary. */
export interface WordReport {
  readonly word: string
  /** Empty when the word isn't in the dictionary. */
  readonly dictId: string
  readonly type: string
  readonly text: string
}

/** Something that nobody should have to see. */
export interface ContentReport {
  /** What kind of thing it is: an article, a library or somebody in a chat. */
  readonly from: 'learn' | 'album' | 'chat'
  readonly fromId: string | null
  readonly type: string
  readonly text: string
}

/** Tells the makers what learners find wrong. The API client words its own failures for the learner. */
export class LearnerReports {
  static make = ({ get }: Services) => new LearnerReports(get(HttpManager), get(FileUploads))

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly uploads: Pick<FileUploads, 'uploadImage'>,
  ) {}

  reportError(report: WordReport, picture: File | null) {
    return this.#send('/v1/user/dict/report', report, picture)
  }

  report(report: ContentReport, picture: File | null) {
    return this.#send('/v1/user/report', report, picture)
  }

  /** The picture goes first; without its address there is no report. Otherwise says which of both failed. */
  async #send(path: string, report: object, picture: File | null): Promise<Outcome<null, 'picture' | 'report'>> {
    const image = picture && (await this.#upload(picture))
    if (image === undefined) return refusal('picture')
    const answer = await this.http.ask(path, unknown(), { method: 'POST', json: { ...report, image } })
    return answer.ok ? success(null) : refusal('report')
  }

  async #upload(picture: File): Promise<string | undefined> {
    const answer = await this.uploads.uploadImage(picture)
    return answer.ok ? answer.value : undefined
  }
}
