import { parse, unknown } from 'valibot'
import { logHandle } from '#/base/log'
import type { HttpManager } from '#/data/http/HttpManager'
import { readResultData } from '#/data/http/ResultData'
import { type AppConfigInfoData, appConfigInfoSchema } from './AppConfigInfoData'
import type { Site } from './Site'

/** What the server tells the app, and is told by it, whoever uses it. */
export class AppConfigRepository {
  /** @param readAsset gives the text of one of the app's own files. */
  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly site: Site,
    private readonly readAsset: (path: string) => Promise<string>,
  ) {}

  /** The remote configuration. Who has no earlier answer gets the one that came with the app when there is no other. */
  async getAppConfigInfo({ hasEarlier = false, showError = false } = {}): Promise<AppConfigInfoData | undefined> {
    const answer = await this.http.ask('/v5/app/config', appConfigInfoSchema(this.site), { showError })
    if (answer.ok || hasEarlier) return answer.ok ? answer.value : undefined
    try {
      const own = readResultData(JSON.parse(await this.readAsset('data/config.json')))?.result
      return parse(appConfigInfoSchema(this.site), own)
    } catch (exception) {
      logHandle(exception, `AppConfigInfoData error:${exception}`)
      return undefined
    }
  }

  /** @param status 1 when the app came to the front, 2 when it left. */
  recordAppStatus(status: number) {
    return this.http.ask('/v1/app/recordAppStatus', unknown(), { params: { status }, showError: false })
  }
}
