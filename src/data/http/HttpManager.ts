import type { Outcome } from '#/base/Outcome'
import type { JsonObject, ResultData } from './ResultData'

type FormValue = string | number | boolean | null | undefined

/** The fields of a query or a form: undefined leaves a field out, null sends it empty, a list sends it several times. */
export type FormFields = Readonly<Record<string, FormValue | readonly FormValue[]>>

export interface Timeouts {
  /** Until the connection stands. */
  readonly connectMs: number
  /** For the answer to begin, and between any two pieces of it. */
  readonly receiveMs: number
}

export interface RequestOptions {
  readonly method?: 'GET' | 'POST' | 'PUT'
  readonly params?: FormFields
  readonly headers?: Readonly<Record<string, string>>
  readonly timeouts?: Timeouts
  /** Leaves the learner's token away. */
  readonly skipTokenHeader?: boolean
  readonly signal?: AbortSignal
}

/** The app's one client of the API. Nothing of it fails because of the network or the server: see ResultData. */
export abstract class HttpManager {
  /** @param path behind the API's base address, or a whole address. */
  abstract get(path: string, options?: { params?: FormFields; showError?: boolean }): Promise<ResultData>
  /** Sends a form. */
  abstract post(path: string, options?: { params?: FormFields; showError?: boolean }): Promise<ResultData>
  /** Sends JSON; errors are shown only when asked. */
  abstract postJson(
    path: string,
    options?: {
      params?: JsonObject
      headers?: Readonly<Record<string, string>>
      showError?: boolean
      /** False takes an answer without the API's envelope as the result. */
      expectWrappedResponse?: boolean
    },
  ): Promise<ResultData>
  /** Any other request of the API: PUT, time-outs of its own. */
  abstract request(path: string, options?: RequestOptions & { showError?: boolean }): Promise<ResultData>
  abstract uploadFile(path: string, form: FormData, options?: { showError?: boolean }): Promise<ResultData>
  /** Hands the file to `write` piece by piece, for example to `(body) => files.write(path, body)`. */
  abstract downloadFile(
    url: string,
    write: (body: ReadableStream<Uint8Array<ArrayBuffer>>) => Promise<void>,
    onReceiveProgress?: (received: number, total: number) => void,
  ): Promise<ResultData>
  /** The answer as it arrives, for callers that read a stream. Only a status from 200 to 299 is a success. */
  abstract open(path: string, options?: RequestOptions): Promise<Outcome<Response, ResultData>>
  abstract resetConnection(): void
}
