import { type InferOutput, string } from 'valibot'
import type { Services } from '#/base/Services'
import { maybe, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import { userSchema } from './User'

/** An account and the token that opens it. */
export type Login = InferOutput<typeof loginSchema>
const loginSchema = record({ token: string(), user: maybe(userSchema) })

/** Nobody asked for these, so nobody is troubled when they fail. */
const showError = false

/** The accounts at the server. */
export class UserRepository {
  static make = ({ get }: Services) => new UserRepository(get(HttpManager))

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  /** Creates or resumes the device's own account. */
  deviceLogin() {
    return this.http.ask('/v1/user/deviceLogin', loginSchema, { method: 'POST', form: {}, showError })
  }

  getUserInfo() {
    return this.http.ask('/v2/user/info', userSchema, { showError })
  }
}
