import { isJsonObject, type JsonObject, readObject, readRequired, readText } from '#/base/json'
import { logError } from '#/base/log'
import type { HttpManager } from '#/data/http/HttpManager'
import type { ResultData } from '#/data/http/ResultData'
import { User } from './User'

/** An account and the token that opens it. */
export interface Login {
  readonly token: string
  readonly user: User | null
}

/** The accounts at the server. A refusal is null; the client has then shown it. */
export class UserRepository {
  constructor(private readonly http: Pick<HttpManager, 'get' | 'post'>) {}

  /** Creates or resumes the device's own account. */
  async deviceLogin(): Promise<Login | null> {
    return read(await this.http.post('/v1/user/deviceLogin'), (result) => {
      const user = readObject(result, 'user')
      return { token: readRequired(readText, result, 'token'), user: user && User.fromJson(user) }
    })
  }

  async getUserInfo(): Promise<User | null> {
    return read(await this.http.get('/v2/user/info'), User.fromJson)
  }
}

function read<Value>({ code, result }: ResultData, fromJson: (json: JsonObject) => Value): Value | null {
  if (code !== 200) return null
  try {
    if (!isJsonObject(result)) throw new TypeError('not a JSON object')
    return fromJson(result)
  } catch (exception) {
    logError("The server's account is unreadable", { exception })
    return null
  }
}
