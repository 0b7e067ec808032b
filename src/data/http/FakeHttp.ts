import type { GenericSchema } from 'valibot'
import { readRecord } from './ApiFailure'
import type { HttpManager, RequestOptions, ResultOptions } from './HttpManager'
import type { ResultData } from './ResultData'

type Options = RequestOptions & ResultOptions

/** Stands in for the API in tests: answers by path, and reads records out of the answers as the real client does. */
export class FakeHttp implements Pick<HttpManager, 'request' | 'ask'> {
  readonly requests: { path: string; options: Options }[] = []
  readonly paths: string[] = []

  constructor(private readonly answer: (path: string, options: Options) => ResultData | Promise<ResultData>) {}

  async request(path: string, options: Options = {}): Promise<ResultData> {
    this.requests.push({ path, options })
    this.paths.push(path)
    return this.answer(path, options)
  }

  async ask<Schema extends GenericSchema>(path: string, schema: Schema, options?: Options) {
    return readRecord(await this.request(path, options), schema)
  }
}
