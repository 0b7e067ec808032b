import { array, type InferOutput, nullish, pipe, string, transform, unknown } from 'valibot'
import type { Services } from '#/base/Services'
import { maybe, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import { userSchema } from './User'

/** An account and the token that opens it. */
export const loginSchema = record({ token: string(), user: maybe(userSchema) })

/** What learners say of themselves. */
export interface GuideInfo {
  /** The codes of what they learn for, with commas between. */
  readonly goals: string
  /** Of the dictionary, such as "zh_CN". */
  readonly language?: string
  /** One of `cefrLevels`. */
  readonly level?: string
  /** One of `exams`, of who learns for one. */
  readonly exam?: string
}

/** What fits them: a published word book, an album, and the order of the home page's tabs. */
export type GuideResp = InferOutput<typeof guideRespSchema>
const guideRespSchema = record({
  glossaryBookId: maybe(string()),
  albumId: maybe(string()),
  default_tab_order: nullish(
    pipe(
      array(unknown()),
      transform((tabs) => tabs.map(String)),
    ),
    null,
  ),
})

/** Nobody asked for these, or the page itself words their failure. */
const showError = false

/** The accounts at the server. */
export class UserRepository {
  static make = ({ get }: Services) => new UserRepository(get(HttpManager))

  constructor(private readonly http: Pick<HttpManager, 'ask' | 'request'>) {}

  /** Creates or resumes the device's own account. */
  deviceLogin() {
    return this.http.ask('/v1/user/deviceLogin', loginSchema, { method: 'POST', form: {}, showError })
  }

  /** The bare answer, for web pages of the product that sign the learner in. */
  autoLogin() {
    return this.http.request('/v1/user/autoLogin', { method: 'POST', form: {}, showError })
  }

  getUserInfo() {
    return this.http.ask('/v2/user/info', userSchema, { showError })
  }

  setUserGuideInfo({ goals, language, level, exam }: GuideInfo) {
    const form = { ...(level && { level }), ...(language && { language }), ...(exam && { exam }), goals }
    return this.http.ask('/v1/user/guide/save', guideRespSchema, { method: 'POST', form, showError })
  }

  /** Only what is given changes. */
  updateProfile(profile: { readonly username: string } | { readonly avatarUrl: string }) {
    return this.http.ask('/v1/user/updateProfile', unknown(), { method: 'POST', form: profile, showError })
  }

  updateVocabularyLevel(level: string) {
    return this.http.ask('/v1/user/vocabulary/save', unknown(), { method: 'POST', form: { level }, showError })
  }
}
